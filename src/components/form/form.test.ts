import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, nextTick, reactive } from 'vue'
import { clearFeedback } from '@/kit/feedback'
import { mount } from '../../../test/mountComponent'
import { findError, isIdNumber, isMobileNumber, useFormCheck, type FormRule } from './formCheck'
import DateRow from './DateRow.vue'
import PickRow from './PickRow.vue'
import TextRow from './TextRow.vue'
import { numberWheel } from './numberWheels'
import WheelPicker from './WheelPicker.vue'

const toastText = () => document.querySelector('.kit-toast')?.textContent
beforeEach(() => {
  Element.prototype.scrollIntoView = vi.fn()
})
afterEach(clearFeedback)

const empty = { name: '', phone: '', stock: null as number | null, pictures: [] as string[] }
const rules: FormRule<typeof empty>[] = [
  ['name', '请输入姓名'],
  ['phone', '手机号格式不正确', isMobileNumber],
  ['stock', '请输入库存'],
  ['stock', '库存太大', (stock: number) => stock < 10],
  ['pictures', '请上传图片'],
]

test.each([
  [{}, '请输入姓名'],
  [{ name: '陈默', phone: '16000000000' }, '手机号格式不正确'],
  [{ name: '陈默' }, '请输入库存'],
  [{ name: '陈默', stock: 12 }, '库存太大'],
  [{ name: '陈默', stock: 0 }, '请上传图片'],
  [{ name: '陈默', stock: 0, pictures: ['/a.png'] }, undefined],
])('finds the first error in %j', (filled, message) => {
  expect(findError({ ...empty, ...filled }, rules)?.message).toBe(message)
})

test('recognises valid identity card and phone numbers', () => {
  const idNumbers = ['110101900101123', '110101199001011234', '11010119900101123x', '1101011990010112', '11010119900101123A']
  expect(idNumbers.map(isIdNumber)).toEqual([true, true, true, false, false])
  const phones = ['13800000001', '19800000001', '12800000001', '1380000000', '138000000011']
  expect(phones.map(isMobileNumber)).toEqual([true, true, false, false, false])
})

/** Mounts a form with one field and its check. */
function openForm(atField: boolean) {
  const form = reactive({ name: '' })
  let check = () => true
  const screen = mount(
    defineComponent({
      setup() {
        check = useFormCheck(form, [['name', '请输入姓名']], { atField })
        return () =>
          h(TextRow, { label: '姓名', name: 'name', modelValue: form.name, 'onUpdate:modelValue': (name) => (form.name = String(name)) })
      },
    }),
  )
  return { form, screen, check: () => check() }
}

test.each([
  [true, '请输入姓名', undefined],
  [false, undefined, '请输入姓名'],
])('shows an error at the field (%s) or as a toast, and clears it when the user types', async (atField, there, toasted) => {
  const { form, screen, check } = openForm(atField)
  expect(check()).toBe(false)
  await nextTick()
  expect([screen.element.querySelector('[role=alert]')?.textContent, toastText()]).toEqual([there, toasted])
  expect(Element.prototype.scrollIntoView).toHaveBeenCalledOnce()
  // The row has the focus, not the field, so no keyboard opens.
  expect(document.activeElement).toBe(screen.find('.wrong'))
  expect(screen.find('input').getAttribute('aria-invalid')).toBe('true')
  form.name = '陈'
  await nextTick()
  await nextTick()
  expect(screen.element.querySelector('.wrong')).toBeNull()
  expect(screen.find('input').getAttribute('aria-invalid')).toBe('false')
  expect(check()).toBe(true)
})

test('shows all errors at their fields at once, and clears them one by one', async () => {
  const form = reactive({ name: '', city: '' })
  let check = () => true
  const Form = defineComponent({
    setup() {
      check = useFormCheck(
        form,
        [
          ['name', '请输入姓名'],
          ['city', '请选择城市'],
        ],
        { atField: true },
      )
      return () => (['name', 'city'] as const).map((name) => h(TextRow, { label: name, name, modelValue: form[name] }))
    },
  })
  const screen = mount(Form)
  const messages = () => [...screen.element.querySelectorAll('[role=alert]')].map(({ textContent }) => textContent)
  expect(check()).toBe(false)
  await nextTick()
  expect(messages()).toEqual(['请输入姓名', '请选择城市'])
  form.name = '陈'
  await nextTick()
  await nextTick()
  expect(messages()).toEqual(['请选择城市'])
})

test.each([
  ['number', '12a.5', '125'],
  ['number', '+86 138 0000 0001', '13800000001'],
  ['number', '86 138', '86138'],
  ['price', '１２．５元', '12.5'],
  ['price', '12.345', '12.34'],
  ['price', '.5元', '.5'],
  ['finePrice', '0.48835', '0.4883'],
  ['phone', '\u202D+86 138-0000 0001\u202C', '13800000001'],
  ['phone', '86-13800000001', '13800000001'],
  ['phone', '（＋８６）138 0000 0001', '13800000001'],
  ['phone', '8600-1380', '86001380'],
  // A digit typed into the middle of a complete number.
  ['phone', '138500000001', '13800000001'],
  ['identity', '3301 0619 9X', '330106199X'],
  ['text', ' a 1', ' a 1'],
])('a field of type %s reads "%s" as "%s"', async (type, typed, kept) => {
  const onUpdate = vi.fn()
  const row = mount(TextRow, { label: '值', type, maxlength: 11, modelValue: kept, 'onUpdate:modelValue': onUpdate })
  const field = row.find('input') as HTMLInputElement
  // Browsers cut pasted text to `maxlength`.
  field.value = typed.slice(0, field.maxLength < 0 ? undefined : field.maxLength)
  field.dispatchEvent(new Event('input'))
  await nextTick()
  expect(field.value).toBe(kept)
  // The value was already the same before.
  for (const [value] of onUpdate.mock.calls) expect(value).toBe(kept)
})

test('shows the selected option even if its id is a text instead of a number, and closes the sheet after a choice', async () => {
  const chosen = vi.fn()
  const options = [
    { value: 1, text: '普通商家' },
    { value: 2, text: '药房' },
  ]
  const row = mount(PickRow, { label: '店铺类型', options, modelValue: '1', 'onUpdate:modelValue': chosen })
  expect(row.find('.content').textContent).toBe('普通商家')
  await row.tap('.field')
  await row.tap('药房')
  expect(chosen.mock.calls).toEqual([[2]])
  expect(row.find('[role=radiogroup]').closest('[inert]')).not.toBeNull()
})

test.each([
  ['datetime', '2025-01-31 08:30:00', '2025-01-31T08:30', '2025-02-01T09:05', '2025-02-01 09:05:00'],
  ['date', '2025-01-31', '2025-01-31', '2025-02-01', '2025-02-01'],
  ['time', '08:30:00', '08:30', '09:05', '09:05'],
])("reads and writes a %s in the server's format", async (type, value, shown, chosen, given) => {
  const onUpdate = vi.fn()
  const row = mount(DateRow, { label: '时间', type, modelValue: value, 'onUpdate:modelValue': onUpdate })
  const field = row.find('input') as HTMLInputElement
  expect(row.find('.content').textContent).toBe(shown.replace('T', ' '))
  field.value = chosen
  field.dispatchEvent(new Event('input'))
  expect(onUpdate.mock.calls).toEqual([[given]])
})

test('wheels can be turned with the keyboard, and each is a single tab stop', async () => {
  const turned = vi.fn()
  const wheels = mount(WheelPicker, {
    modelValue: [2, 30],
    columns: [numberWheel(1, 12, '月'), numberWheel(1, 31, '日')],
    'onUpdate:modelValue': (values: number[]) => {
      turned(values)
      void wheels.set({ modelValue: values })
    },
  })
  const stops = () => [...wheels.element.querySelectorAll<HTMLElement>('li')].filter(({ tabIndex }) => tabIndex === 0)
  const press = async (key: string) => {
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    for (let tick = 0; tick < 4; tick += 1) await nextTick()
  }
  stops()[0]!.focus()
  for (const key of ['ArrowDown', 'ArrowRight', 'ArrowUp', 'Enter']) await press(key)
  expect(turned.mock.calls.at(-1)).toEqual([[3, 29]])
  expect(stops().map(({ textContent }) => textContent)).toEqual(['3月', '29日'])
  expect([...wheels.element.querySelectorAll('[role=listbox]')].map((wheel) => wheel.getAttribute('aria-label'))).toEqual(['月', '日'])
})
