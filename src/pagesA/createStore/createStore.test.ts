import { expect, test } from 'vitest'
import { findError } from '@/components/form/formCheck'
import { createPlatform } from '~platform/index'
import { demoUser } from '~platform/domains/people/records'
import { shops } from '~platform/domains/mall/records/goods'
import { shopApplications } from '~platform/domains/mall/records/shopSettings'
import { openPage } from '~test/page'
import { addressFields, applicationRules, newApplication } from './parts/application'

const completeForm = {
  ...newApplication('2'),
  storeOwer: '林夏', storeOwerCard: '33010619900307002x', phone: '13800000001', licenseLegalIdcardImageId: '/a.png', licenseLegalIdcardImage2Id: '/b.png',
  licenseImageId: '/c.png', businessName: '茶铺', storeType: 2, licenseBusinessScope: 10000, licenseCAddress: '浙江省杭州市西湖区', provinceId: 330000,
  cityId: 330100, areaId: 330106, regionId: 330106, licenseAddress: '1号', bankName: '招商银行', bankAccountName: '林夏', bankCAccount: '6225', bankAccountPermit: '/d.png',
} // prettier-ignore

test.each([
  [{}, undefined, undefined],
  [{ licenseImageId: '', storeOwer: '' }, '店主姓名不能为空', '请上传营业执照照片'],
  [{ licenseLegalIdcardImage2Id: '', storeOwerCard: '' }, '请上传身份证反面照片', '请上传身份证反面照片'],
  [{ storeOwerCard: '', phone: '' }, '店主身份证号不能为空', '法人身份证号不能为空'],
  [{ storeOwerCard: '3301061990030700' }, '身份证号格式不正确', '身份证号格式不正确'],
  [{ phone: '' }, '联系方式不能为空', '联系方式不能为空'],
  [{ phone: '16612345678' }, '手机号格式不正确', '手机号格式不正确'],
  [{ storeType: '', licenseBusinessScope: '' }, '店铺类型不能为空', '店铺类型不能为空'],
  [{ licenseBusinessScope: '' }, '经营范围不能为空', '经营范围不能为空'],
  [{ regionId: '' }, '请选择所属区域', '请选择所属区域'],
  [{ bankAccountPermit: '' }, undefined, '开户许可证不能为空'],
])('checks an application with %o', (change, person, company) => {
  const form = { ...completeForm, ...change }
  expect([findError(form, applicationRules.person)?.message, findError(form, applicationRules.business)?.message]).toEqual([
    person,
    company,
  ])
})

test('a new address updates the region at the chosen level', () => {
  const path = [110000, 110100, 110101].map((id, at) => ({
    id,
    name: ['北京市', '市辖区', '东城区'][at]!,
    level: (at + 1) as 1,
    sortCode: 'B',
  }))
  expect(addressFields(path, 'cityId')).toEqual({
    licenseCAddress: '北京市市辖区东城区',
    provinceId: 110000,
    cityId: 110100,
    areaId: 110101,
    regionId: 110100,
  })
  expect(addressFields(path, '').regionId).toBe('')
})

test('resends a refused application with its changes, and then waits for the review', async () => {
  const platform = createPlatform()
  const shop = platform.db(shops).add({
    ownerId: demoUser.newcomer,
    businessName: '拒绝茶铺',
    storeType: '2',
    isAuditing: 3,
    storeBannerId: '',
    earlierFans: 0,
    carouselPic: '',
    hotPic: '',
    licenseImageId: '',
  })
  platform.db(shopApplications).add({
    id: shop.id,
    reason: '名称与证件不符',
    form: { ...completeForm, businessTypeId: '1', businessName: '拒绝茶铺', licenseImageId: '', bankAccountPermit: '' },
  })
  const screen = await openPage('/pagesA/createStore/applyStoreStatus', { as: 'new', platform })
  expect(screen.text()).toMatch(/失败原因:名称与证件不符[^]*专营店/)
  expect(screen.text()).not.toContain('商品添加网址')
  await screen.tap('重新提交')

  // The kind of store can't be changed any more. A new address needs a region level.
  await screen.tap('企业店铺')
  expect(screen.text()).toContain('店长姓名')
  await screen.tap('经营地址')
  for (const name of ['江苏省', '南京市', '玄武区']) await screen.tap(name)
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('请选择所属区域')
  await screen.tap('市')
  await screen.type('店铺名称', '青禾茶铺')

  screen.reply('/business/add', { code: 500, msg: '系统繁忙' }, { once: true })
  await screen.tap('提交')
  expect(screen.text()).toContain('江苏省南京市玄武区')
  await screen.tap('提交')
  expect(screen.sent.last('/business/add')!.body).toMatchObject({
    id: shop.id,
    businessName: '青禾茶铺',
    storeType: '2',
    licenseBusinessScope: '10000',
    businessNature: '',
    regionId: 320100,
  })
  expect(screen.route().path).toBe('/pagesA/createStore/applyStoreStatus')
  expect(screen.text()).toContain('申请开店审核中...')
  expect(screen.text()).not.toContain('重新提交')
})

test('switching between the kinds keeps what was typed, and the region level needs an address', async () => {
  const screen = await openPage('/pagesA/createStore/personApplyStore', { as: 'new' })
  await screen.tap('企业店铺')
  await screen.tap('上传营业执照')
  await screen.pick(new File(['x'], '1.png', { type: 'image/png' }))
  expect(screen.sent.to('/file/upload').map(({ headers }) => headers.authorization)).not.toContain(undefined)
  await screen.type('请输入法人姓名', '周小棠')
  await screen.tap('省')
  expect(screen.toasts()).toEqual(['请先选择经营地址'])
  await screen.tap('个人店铺')
  await screen.tap('企业店铺')
  expect(screen.query<HTMLInputElement>('[placeholder=请输入法人姓名]')!.value).toBe('周小棠')
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('请上传身份证正面照片')
})

test('the form also works without the optional list of industries', async () => {
  const screen = await openPage('/pagesA/createStore/personApplyStore', {
    as: 'new',
    before: ({ reply }) => reply('/business/get/storeIndustry', { code: 500, msg: '服务器繁忙' }),
  })
  await screen.tap('店铺类型')
  await screen.see('专营店')
})

test('shows why nobody can apply at the moment', async () => {
  const screen = await openPage('/pagesA/createStore/personApplyStore', {
    as: 'new',
    before: ({ reply }) => reply('/business/type/get', { code: 900, msg: '开店申请维护中，请明天再来' }),
  })
  expect(screen.query('.state')!.textContent).toContain('开店申请维护中，请明天再来')
})
