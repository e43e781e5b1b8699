import { expect, test } from 'vitest'
import { findError } from '@/components/form/formCheck'
import { nav } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { makePicture, setDevicePosition, sleepAndWake } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { applicationRules, newApplication } from './application'

const region = [{ id: 330000, name: '浙江省' }, { id: 330100, name: '杭州市' }, { id: 330106, name: '西湖区' }] // prettier-ignore
const whole = {
  ...newApplication(),
  licences: ['/a.png'], certificates: ['/b.png'], licenseLegalIdcardImageId: '/c.png', licenseLegalIdcardImage2Id: '/d.png', storeOwer: '周小棠',
  storeOwerCard: '33010619900307002x', phone: '13800000003', businessName: '小棠铺子', kind: 1, region, address: '龙井路1号', bankName: '招商银行',
  bankAccountName: '周小棠', bankCAccount: '6225', bankAccountPermit: '/e.png',
} // prettier-ignore

test.each([
  [{}, undefined],
  [newApplication(), '请上传营业执照照片'],
  [{ certificates: [], storeOwer: '' }, '请上传店铺资质'],
  [{ storeOwerCard: '3301061990030700', phone: '' }, '身份证号格式不正确'],
  [{ storeOwerCard: '33010619900307002a' }, '身份证号格式不正确'],
  [{ phone: '16612345678' }, '手机号格式不正确'],
  [{ kind: '', region: [] }, '店铺类型不能为空'],
  [{ region: [], address: '' }, '经营地址不能为空'],
  [{ bankName: '', bankCAccount: '' }, '开户行银行名称不能为空'],
])('validates an application with %o', (change, message) => {
  expect(findError({ ...whole, ...change }, applicationRules({ needsDistrict: true }))?.message).toBe(message)
})

test('only life services require a district', () => {
  const form = { ...whole, region: region.slice(0, 2) }
  expect([true, false].map((needsDistrict) => findError(form, applicationRules({ needsDistrict }))?.message)).toEqual([
    '经营地址不能为空',
    undefined,
  ])
})

async function fillIn(screen: Screen, name: string, kind: string) {
  for (const tile of ['上传营业执照', '餐饮/食品许可证', '点击拍摄/上传正面', '点击拍摄/上传反面', '请上传']) {
    screen.reply('/file/upload', { code: 200, data: { url: `${tile}.png` } }, { once: true })
    await screen.tap(tile)
    await screen.pick(makePicture(tile))
  }
  const texts = {
    请输入法人姓名: '周小棠', 请输入法人身份证号码: '33010619900307002X', 请输入手机号码: '13800000003', 请输入店铺名称: name,
    请输入开户银行名称: '招商银行', 请输入开户名称: '周小棠', 请输入银行账号: '6225880100005678',
  } // prettier-ignore
  for (const [placeholder, text] of Object.entries(texts)) await screen.type(placeholder, text)
  await screen.tap('店铺类型')
  await screen.tap(kind)
  await screen.tap('经营地址')
  for (const part of region) await screen.tap(part.name)
  await screen.tap('详细地址')
  await screen.see('使用此地址')
  await screen.tap('使用此地址')
}

const sides = {
  takeout: {
    door: '外卖店铺', form: '/pagesA/takeoutSeller/createStore/personApplyStore', review: '/pagesA/takeoutSeller/createStore/applyStoreStatus',
    console: '/pagesA/takeoutSeller/index', path: '/wmstore/takeout/business', kind: '药房', submit: '提交', waits: '申请开店审核中...',
    refused: '失败原因:店铺名称与营业执照不一致', again: '提交',
    sent: { businessType: 2, licenseCAddress: '浙江省杭州市西湖区', licenseBusinessScope: '', foodLicense: '餐饮/食品许可证.png' },
  },
  life: {
    door: '同城店铺', form: '/pagesA/lifeServicesSeller/createStore/applyStore', review: '/pagesA/lifeServicesSeller/createStore/myApplyStatus',
    console: '/pagesA/lifeServicesSeller/index', path: '/city-store/business', kind: '上门', submit: '申请入驻', waits: '审核中，请耐心等待',
    refused: '店铺名称与营业执照不一致', again: '申请入驻',
    sent: { serviceType: 2, provinceId: 330000, cityName: '杭州市', areaId: 330106, street: '', brief: '', cert: '餐饮/食品许可证.png' },
  },
} // prettier-ignore

test.each(Object.entries(sides))('applies for a %s shop, is refused, applies again and opens the approved shop', async (name, side) => {
  setDevicePosition()
  const platform = createPlatform()
  const screen = await openPage('/pages/mine/index', { as: 'new', platform })
  const enter = async () => {
    while (screen.route().path !== '/pages/mine/index') await screen.back()
    await screen.tap(side.door)
  }
  await enter()
  expect(screen.route().path).toBe(side.form)
  await fillIn(screen, '拒绝铺子', side.kind)
  expect(screen.query<HTMLInputElement>('[placeholder=请输入店铺名称]')!.value).toBe('拒绝铺子')
  expect(screen.sent.to('/file/upload').map(({ headers }) => headers.authorization)).not.toContain(undefined)

  const posts = () => screen.sent.filter(({ path, method }) => path.endsWith(side.path) && method !== 'GET')
  screen.reply(`POST ${side.path}`, { code: 500, msg: '系统繁忙' }, { once: true })
  await screen.tap(side.submit)
  expect(screen.toasts().at(-1)).toBe('系统繁忙')
  void screen.tap(side.submit)
  await screen.tap(side.submit)
  await screen.see(side.waits)
  expect(posts()).toHaveLength(2)
  expect(posts()[1]!.body).toEqual(posts()[0]!.body)
  expect(posts()[1]!.body).toMatchObject({
    ...side.sent,
    businessName: '拒绝铺子',
    storeOwer: '周小棠',
    bankName: '招商银行',
    licenseImageId: '上传营业执照.png',
    licenseLegalIdcardImageId: '点击拍摄/上传正面.png',
    licenseLegalIdcardImage2Id: '点击拍摄/上传反面.png',
    bankAccountPermit: '请上传.png',
    userId: expect.anything(),
    longitude: expect.any(Number),
    address: expect.stringMatching(/^(?!.*区)/),
  })

  platform.schedule.advance(6000)
  await enter()
  expect(screen.route().path).toBe(side.review)
  expect(screen.text()).toContain(side.refused)
  if (name === 'takeout')
    expect(screen.text()).toMatch(/店铺名称\s*拒绝铺子\s*店铺类型\s*\S+\s*经营地址\s*浙江省杭州市西湖区\s*详细地址\s*\S*号/)
  await screen.tap('重新提交')
  await screen.type('店铺名称', '小棠铺子')
  await screen.tap(side.submit)
  await screen.see(side.waits)
  if (name === 'takeout') expect(posts().at(-1)!.body).toEqual({ ...(posts()[1]!.body as object), businessName: '小棠铺子' })
  if (name === 'life')
    expect(posts().at(-1)).toMatchObject({
      method: 'PUT',
      body: { id: expect.anything(), isAuditing: 1, bankCAccount: '6225880100005678' },
    })

  // The review page reloads when the phone wakes up.
  platform.schedule.advance(6000)
  await sleepAndWake()
  await screen.tap('进入商家端')
  expect(screen.route().path).toBe(side.console)
})

test("a refused application that fails to load can't be submitted again", async () => {
  const screen = await openPage(`${sides.life.form}?type=reSubmit`, {
    as: 'new',
    before: ({ reply }) => reply('/city-store/business/list', { code: 500, msg: '系统繁忙' }, { once: true }),
  })
  expect(screen.text()).not.toContain('申请入驻')
  await screen.tap('加载失败，点击重试')
  expect(screen.text()).toContain('申请入驻')
})

test('the application for a second shop starts without the address of the first', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/mine', { as: 'seller' })
  nav.push(sides.life.form)
  await screen.see('请选择真实有效的经营地址')
})

test('reports an invalid phone number as soon as it is typed', async () => {
  const screen = await openPage(sides.takeout.form, { as: 'new' })
  await screen.type('请输入手机号码', '16612345678')
  expect(screen.text()).toContain('手机号格式不正确')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请上传营业执照照片'])
})
