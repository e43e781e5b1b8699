import { expect, test } from 'vitest'
import type { MedicineUser } from '@/api/takeoutMedicine'
import { formatDateTime } from '@/core/dates'
import { nav } from '@/kit/nav'
import { medicinePersons } from '~platform/domains/takeout/records/orders'
import { openPage, type OpenOptions, type Screen } from '~test/page'
import { describeHealth, findIncompleteAnswer, newMedicineUser, toHealthAnswers, toHealthFields } from './parts/prescription/healthInfo'

const UPDATE = '/takeout/order/disease/update'
const medicine = (id: number, flag: boolean) => ({
  basketId: id,
  skuId: id * 10,
  sku: { prodName: `药品${id}`, skuName: '24粒', pic: '' },
  product: { id, ...(id === 1 && { indicationTags: '["咽炎","中耳炎"]' }) },
  flag,
})

/**
 * Opens the prescription page of an order with two medicines. `isAccepted` tells whether the server accepts the submitted data.
 */
function openPrescription({ as, isAccepted = true }: { as: OpenOptions['as']; isAccepted?: boolean }) {
  const order = encodeURIComponent(JSON.stringify({ orderNumber: 'T1', actualPay: '18.50' }))
  return openPage(`/pagesA/takeout/medicine/editPrescriptionInfo?shopId=9&orderBuyInfo=${order}`, {
    as,
    before: ({ reply }) =>
      reply(UPDATE, ({ body }) => ({ code: 200, data: [1, 2].map((id) => medicine(id, body.submit === '1' && isAccepted)) })),
  })
}

const pressed = (screen: Screen) => screen.queryAll('[aria-pressed=true]').map((chip) => chip.textContent)
const chosenPerson = (screen: Screen) => screen.query('[role=radio][aria-checked=true] strong')?.firstChild?.textContent
const submit = (screen: Screen) => screen.tap('提交并支付')

test('adds a new patient, illnesses and the consent to an order, and then opens its payment', async () => {
  const screen = await openPrescription({ as: 'new' })
  await submit(screen)

  await screen.tap('添加用药人信息')
  await screen.see('新增用药人')
  await screen.type('请填写真实姓名', '周明')
  await screen.type('请填写身份证号', '330106199001011234')
  await screen.type('请填写手机号', '13800000003')
  const save = screen.queryAll('button').find((button) => button.textContent?.trim() === '提交')!
  save.click()
  save.click()
  await screen.see('请选择用药人')
  expect(screen.sent.to('/takeout/medicine/person/add')).toHaveLength(1)
  expect(chosenPerson(screen)).toBe('周明')

  await screen.tap('中耳炎')
  await submit(screen)
  await screen.tap(screen.queryAll('[aria-label=添加疾病]')[1]!)
  await screen.type('请搜索', '胃溃')
  await screen.tap('胃溃疡')
  await submit(screen)
  expect(screen.toasts().filter((text) => text !== '新增成功')).toEqual([
    '请添加用药人',
    '请选中线下已确诊疾病',
    '请仔细阅读并同意《互联网诊疗风险告知及知情同意书》',
  ])

  await screen.tap('同意')
  await submit(screen)
  expect(screen.sent.last(UPDATE)!.body).toEqual({
    orderNumber: 'T1',
    submit: '1',
    receiverInfo: {
      medicine_person_id: screen.platform.db(medicinePersons).list().at(-1)!.id,
      disease: [
        { prodId: 1, disease: ['中耳炎'] },
        { prodId: 2, disease: ['胃溃疡'] },
      ],
    },
  })
  expect(screen.text()).toContain('18.50')
})

test.each([
  ['is still loading', false],
  ['could not be loaded', true],
])('does not submit the previous patient if a new one %s', async (_, hasFailed) => {
  const screen = await openPrescription({ as: 'buyer' })
  await screen.tap('咽炎')
  await screen.tap(screen.queryAll('[aria-label=添加疾病]')[1]!)
  await screen.type('请搜索', '哮')
  await screen.tap('哮喘')
  await screen.tap('同意')
  await screen.tap('添加用药人信息')
  await screen.type('请填写真实姓名', '陈安')
  await screen.type('请填写身份证号', '330106196208150021')
  await screen.type('请填写手机号', '13800000003')
  const people = '/takeout/medicine/list/*'
  if (hasFailed) screen.fail(people, { once: true })
  const release = hasFailed ? () => screen.tap('加载失败，点击重试') : screen.hold(people)
  await screen.tap('提交')
  await screen.see('请选择用药人')
  await submit(screen)
  await release()
  await submit(screen)
  const { id } = screen.platform.db(medicinePersons).list().at(-1)!
  const submitted = screen.sent.to(UPDATE).filter(({ body }) => body.submit === '1')
  expect(submitted.map(({ body }) => body.receiverInfo.medicine_person_id)).toEqual([id])
})

test('asks again for illnesses that the server refuses, and keeps the person and the consent', async () => {
  const screen = await openPrescription({ as: 'buyer', isAccepted: false })
  await screen.tap('咽炎')
  await screen.tap(screen.queryAll('[aria-label=添加疾病]')[1]!)
  await screen.type('请搜索', '哮')
  await screen.tap('哮喘')
  expect(pressed(screen)).toEqual(['咽炎', '哮喘'])
  await screen.tap('同意')
  await submit(screen)
  expect(screen.toasts()).toEqual(['提交异常,请重新填写'])
  expect([pressed(screen), chosenPerson(screen), screen.query('[role=checkbox]')!.getAttribute('aria-checked')]).toEqual([
    [],
    '陈默',
    'true',
  ])
})

test('going back asks for confirmation once, and then leaves', async () => {
  const screen = await openPrescription({ as: 'buyer' })
  await screen.back()
  expect(screen.text()).toContain('快填完了,确定要离开吗？')
  expect(screen.route().path).toBe('/pagesA/takeout/medicine/editPrescriptionInfo')
  await screen.back()
  expect(screen.route().path).not.toBe('/pagesA/takeout/medicine/editPrescriptionInfo')
})

test('keeps an edited person selected, keeps their data out of the address, and loses no entries', async () => {
  const screen = await openPage('/pagesA/takeout/index', {
    before({ platform }) {
      platform.db(medicinePersons).add({
        userId: 2,
        name: '陈安',
        idCard: '330106196208150021',
        phone: '13800000002',
        relation: 3,
        health: { allergyHistory: 1, allergyHistoryTags: ['青霉素'], allergyHistoryText: '青霉素' },
      })
    },
  })
  nav.push('/pagesA/takeout/medicine/editPrescriptionInfo', { orderBuyInfo: '{"orderNumber":"T1"}' })
  await screen.tap('陈安')
  await screen.tap('编辑陈安')
  const id = screen.platform.db(medicinePersons).list().at(-1)!.id
  expect(screen.route().query).toEqual({ id: String(id) })
  expect(screen.text()).toMatch(/编辑用药人[^]*有过敏史\(青霉素\);/)
  expect(screen.query('[role=radio][aria-checked=true]')!.textContent!.trim()).toBe('配偶')

  await screen.type('身份证号', '12')
  await screen.type('真实姓名', '陈安安')
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('身份证号格式不正确')
  await screen.type('身份证号', '330106196208150021')
  await screen.tap('提交')
  await screen.see('请选择用药人')
  expect(screen.sent.last('/takeout/medicine/person/update')!.body).toMatchObject({
    id,
    name: '陈安安',
    gender: '女',
    allergyHistoryTags: ['青霉素'],
  })
  expect(chosenPerson(screen)).toBe('陈安安')
})

test.each([
  [600_000, '待填写处方信息，剩余'],
  [-1000, '支付超时，订单已取消'],
])('shows an order whose deadline is in %i ms as %s', async (rest, text) => {
  const order = {
    id: 5,
    orderNumber: 'T5',
    storeId: 9,
    actualPay: '18.50',
    payStatus: 1,
    orderChildList: [],
    timeoutDate: formatDateTime(Date.now() + rest),
  }
  const screen = await openPage('/pagesA/takeout/order/detailWaitFillMedicinePrescription/index?orderId=5', {
    before: ({ reply }) => reply('/takeout/order/get/5', { code: 200, data: order }),
  })
  expect(screen.text()).toContain(text)
  if (rest < 0) return expect(screen.text()).not.toContain('去填写')
  screen.reply('/takeout/order/cancel', { code: 900, msg: '订单已支付' })
  await screen.tap('取消订单')
  await screen.tap('确定')
  expect(screen.sent.last('/takeout/order/cancel')!.body).toEqual({ orderId: '5' })
  await screen.tap('去填写')
  expect(screen.route().query).toEqual({ shopId: '9', orderBuyInfo: '{"orderNumber":"T5","actualPay":"18.50"}' })
})

const answersOf = (person: Partial<MedicineUser>) => toHealthAnswers({ ...newMedicineUser(), ...person })

test('turns health answers into a line of text and into fields of the record, and back', () => {
  const answers = answersOf({
    liverFunction: 1,
    allergyHistory: 1,
    allergyHistoryText: '青霉素,花粉',
    pregnancy: 1,
    pregnancyTags: ['备孕'],
    otherMedicalHistory: 1,
    otherMedicalHistoryTags: ['痛风', '哮喘'],
  })
  expect(describeHealth(answers)).toBe('有肝功能异常;有过敏史(青霉素,花粉);有备孕/怀孕/哺乳期(备孕);有其他病史(痛风、哮喘);')
  expect(answers.at(-1)!.names).toEqual(['糖尿病', '哮喘', '恶性肿瘤', '高血压', '痛风'])
  const written = toHealthFields(answers)
  expect(written).toMatchObject({
    liverFunction: 1,
    renalFunction: 0,
    allergyHistoryTags: ['青霉素', '花粉'],
    geneticFamilyHistory: 0,
    geneticFamilyHistoryTags: [],
    geneticFamilyHistoryText: undefined,
    pregnancyText: '备孕',
    otherMedicalHistoryText: '痛风,哮喘',
  })
  expect(answersOf(written)).toEqual(answers)
})

test.each([
  [{ allergyHistory: 1, pregnancy: 1 }, '请填写过敏史'],
  [{ pregnancy: 1, otherMedicalHistory: 1 }, '请选择备孕/怀孕/哺乳期'],
  [{ renalFunction: 1 }, undefined],
] as const)('finds the first incomplete health answer in %j: %s', (person, gap) =>
  expect(findIncompleteAnswer(answersOf(person))).toBe(gap),
)
