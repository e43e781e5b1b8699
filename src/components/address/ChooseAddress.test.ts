import { expect, test, vi } from 'vitest'
import { listUserAddresses } from '@/api/addresses'
import { saveToken } from '@/core/tokens'
import { nav } from '@/kit/nav'
import { mount } from '../../../test/mountComponent'
import ChooseAddress from './ChooseAddress.vue'

vi.mock('@/api/addresses')

const region = { province_name: '浙江省', city_name: '杭州市', area_name: '西湖区' }
const row = (id: number, changes = {}) => ({
  id,
  user_id: 2,
  consignee: '陈默',
  phone: '13812345678',
  areaCode: '+86',
  title: 'null',
  status: 0 as const,
  info: `东风路${id}号`,
  address: JSON.stringify(region),
  ...changes,
})

async function openChooser(rows: object[], props = {}) {
  saveToken('token')
  vi.mocked(listUserAddresses).mockResolvedValue({ code: 200, rows: rows as ReturnType<typeof row>[], total: rows.length })
  const chosen: unknown[] = []
  const chooser = mount(ChooseAddress, { isShow: true, onChooseOrderAddress: (address: { id: number }) => chosen.push(address), ...props })
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  await settle()
  return { ...chooser, chosen, settle, marked: () => chooser.element.querySelector('.chosen .info')?.textContent }
}

test.each([
  ['the default address', [row(1), row(2, { status: 1 })], undefined, '东风路2号'],
  ['the first address if there is no default', [row(1), row(2)], undefined, '东风路1号'],
  ['the address in use', [row(1, { status: 1 }), row(2)], 2, '东风路2号'],
  ['no address if the one in use was deleted', [row(1, { status: 1 })], 9, undefined],
])('preselects %s', async (_, rows, addressId, marked) => {
  const chooser = await openChooser(rows, { addressId })
  expect(chooser.marked()).toBe(marked)
  await chooser.tap('确定')
  expect(chooser.chosen).toHaveLength(marked ? 1 : 0)
})

test('returns the tapped address with its region, and masks mobile numbers in the list', async () => {
  const chooser = await openChooser([row(1), row(2, { phone: '51234567', title: '家' })])
  expect(chooser.element.textContent).toContain('浙江省杭州市西湖区东风路1号陈默 138****5678')
  expect(chooser.element.textContent).toContain('陈默 51234567')
  expect(chooser.element.textContent).not.toContain('null')
  chooser.element.querySelectorAll<HTMLElement>('.address')[1]!.click()
  await chooser.tap('确定')
  expect(chooser.chosen).toEqual([expect.objectContaining({ id: 2, address: expect.objectContaining(region) })])
})

test('keeps an address selected while it is edited and the list reloads', async () => {
  const push = vi.spyOn(nav, 'push').mockReturnValue(true)
  const chooser = await openChooser([row(1), row(2, { title: null, info: '东风路2&3号' })])
  chooser.element.querySelectorAll<HTMLElement>('.edit')[1]!.click()
  await chooser.settle()
  expect(push).toHaveBeenCalledWith('/pagesA/mine/editorAddress', expect.objectContaining({ id: 2, title: '', info: '东风路2&3号' }))
  chooser.exposed().update!()
  await chooser.settle()
  expect(chooser.marked()).toBe('东风路2&3号')
})
