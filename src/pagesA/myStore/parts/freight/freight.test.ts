import { expect, test } from 'vitest'
import type { TransportFeeRow } from '@/api/storeFreight'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { freightTemplates } from '~platform/domains/mall/records/shopSettings'
import { openPage } from '~test/page'
import { groupProvinces, selectionOf, toggleCity, toggleProvince } from './cityTicks'
import { findTransportError, newTransport, toTransport, type TransportForm } from './template'

const fees = { transWeight: '1', transFee: '8', transAddWeight: '1', transAddFee: '2.255' }
const form = (change: Partial<TransportForm> = {}, defaults: Partial<TransportFeeRow> = {}): TransportForm => {
  const blank = newTransport()
  return {
    ...blank,
    transName: '快递',
    ...change,
    transExpressInfo: [{ ...blank.transExpressInfo[0]!, ...fees, ...defaults }, ...blank.transExpressInfo.slice(1)],
  }
}

test.each<[Partial<TransportForm>, Partial<TransportFeeRow>, string | undefined]>([
  [{}, {}, undefined],
  [{ transName: '' }, { transWeight: '' }, '模板名称不能为空'],
  [{}, { transWeight: '' }, '1不能为空'],
  [{}, { transWeight: '1.5' }, '只能为整数'],
  [{}, { transWeight: '-1' }, '只能为整数'],
  [{}, { transWeight: '一' }, '只能为整数'],
  [{}, { transWeight: '1.0' }, undefined],
  [{}, { transFee: '' }, '2不能为空'],
  [{}, { transFee: '八' }, '只能为数字 '],
  [{}, { transFee: '0' }, undefined],
  [{}, { transAddWeight: '' }, '3不能为空'],
  [{}, { transAddFee: '' }, '4不能为空'],
  [{ transExpressStatus: 0 }, { transWeight: '' }, undefined],
  [{ freePostageStatus: 1, freePostage: '' }, {}, undefined],
  [{ freePostageStatus: 1, freePostage: '百' }, {}, '只能为数字 '],
  [{ freePostageStatus: 0, freePostage: '百' }, {}, undefined],
])('checks a template with %o and the default fees %o', (change, defaults, message) => {
  expect(findTransportError(form(change, defaults))).toBe(message)
})

test.each([
  [{ transAddWeight: '0.5' }, '只能为整数'],
  [{ transFee: '12元' }, '只能为数字 '],
  [{ transFee: '', transAddFee: '' }, undefined],
  [{ transFee: '12元', cityId: null }, undefined],
])('checks the fees of a city with %o', (change, message) => {
  const typed = form()
  typed.transExpressInfo.push({ cityId: '330100', cityName: '杭州市', ...fees, ...change })
  expect(findTransportError(typed)).toBe(message)
})

test('sends numbers, leaves out rows without cities, and does not change the form', () => {
  const typed = form({}, { transWeight: '1.0' })
  typed.transExpressInfo.push({ cityId: '330100', cityName: '杭州市', ...fees, transWeight: '1.5', transAddFee: '' })
  const before = structuredClone(typed)
  expect(toTransport(typed).transExpressInfo).toBe(
    '[{"cityId":-1,"cityName":"全国","transWeight":1,"transFee":8,"transAddWeight":1,"transAddFee":2.255},' +
      '{"cityId":"330100","cityName":"杭州市","transWeight":0,"transFee":8,"transAddWeight":1,"transAddFee":0}]',
  )
  expect(typed).toEqual(before)
})

test('ticking a province ticks its cities', () => {
  const cities = (...ids: number[]) => ids.map((id) => ({ id, name: `市${id}` }))
  const groups = groupProvinces([
    { id: 1, name: '浙江省', sortCode: 'Z', sysAddressList: cities(12, 11, 13) },
    { id: 2, name: '安徽省', sortCode: 'A', sysAddressList: cities(21) },
    { id: 3, name: '别处', sortCode: '', sysAddressList: cities(31) },
  ])
  const [anhui] = groups[0]!.address
  const [zhejiang] = groups[25]!.address
  const ids = () => selectionOf(groups).chooseList
  toggleCity(zhejiang!, 13)
  toggleCity(zhejiang!, 11)
  expect([ids(), zhejiang!.isSelectAll]).toEqual([[11, 13], false])
  toggleCity(zhejiang!, 12)
  expect([ids(), zhejiang!.isSelectAll]).toEqual([[11, 12, 13], true])
  toggleCity(zhejiang!, 12)
  toggleProvince(zhejiang!)
  toggleProvince(anhui!)
  expect(selectionOf(groups)).toEqual({ chooseList: [21, 12, 11, 13], chooseListName: ['市21', '市12', '市11', '市13'] })
  toggleProvince(zhejiang!)
  expect(ids()).toEqual([21])
})

test('templates can be added with cities, copied and deleted', async () => {
  const screen = await openPage('/pagesA/myStore/feeTemplateManage', { as: 'seller' })
  await screen.tap('添加模板')
  await screen.type('模版名称：', '生鲜冷链')
  await screen.tap('按体积', { near: '计价方式' })
  await screen.tap('满x元包邮：')
  const inputs = () => screen.queryAll<HTMLInputElement>('.sheet .fees input, .sheet .free input')
  for (const [at, text] of ['1', '12', '2', '3.5', '4', '15', '5', '6.5', '99'].entries()) {
    inputs()[at]!.value = text
    inputs()[at]!.dispatchEvent(new Event('input', { bubbles: true }))
  }
  await screen.tap('地区：')
  await screen.tap('浙江省的城市')
  await screen.tap('杭州市')
  await screen.tap(
    screen
      .queryAll('button')
      .filter(({ textContent }) => textContent.trim() === '保存')
      .at(-1)!,
  )
  await screen.tap('保存')
  const { transExpressInfo, ...saved } = screen.platform.db(freightTemplates).list().at(-1)!
  expect(JSON.parse(transExpressInfo)).toEqual([
    { cityId: -1, cityName: '全国', transWeight: 1, transFee: 12, transAddWeight: 2, transAddFee: 3.5 },
    { cityId: '330100', cityName: '杭州市', transWeight: 4, transFee: 15, transAddWeight: 5, transAddFee: 6.5 },
  ])
  expect(saved).toMatchObject({
    shopId: 1,
    transName: '生鲜冷链',
    transType: 3,
    freePostage: '99',
    freePostageStatus: 1,
    transMailStatus: 0,
    transExpressStatus: 1,
    transEmsStatus: 0,
  })

  // Removes the first row with cities. The one for the whole country stays.
  await screen.tap('小件快递')
  await screen.tap(screen.query('.remove')!)
  await screen.tap('复制')
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('模板名称不能为空')
  await screen.type('模版名：', '小件快递二')
  await screen.tap('确定')
  const copy = screen.sent.last('POST /store/store/transport')!.body
  expect([copy.id, copy.transName, JSON.parse(copy.transExpressInfo).length]).toEqual([null, '小件快递二', 1])
  await screen.see('小件快递二')

  await screen.tap('大件物流')
  await screen.tap('删除')
  await screen.tap('确定')
  await screen.gone('大件物流')
  expect(screen.sent.last('POST /store/store/transport/*')!.path).toMatch(/\/3$/)
})

test('a template opened while another one is being deleted stays open, with what is typed there', async () => {
  const screen = await openPage('/pagesA/myStore/feeTemplateManage', { as: 'seller' })
  await screen.tap('大件物流')
  await screen.tap('删除')
  const release = screen.hold('POST /store/store/transport/*')
  await screen.tap('确定')
  await screen.back()
  await screen.tap('小件快递')
  await screen.tap('复制')
  await screen.type('模版名：', '小件快递二')
  await release()
  await screen.gone('大件物流')
  await screen.tap('确定')
  expect(screen.sent.last('POST /store/store/transport')!.body.transName).toBe('小件快递二')
})

test('a template reopened right after saving shows what was saved, even if the list has not reloaded', async () => {
  const screen = await openPage('/pagesA/myStore/feeTemplateManage', { as: 'seller' })
  await screen.tap('小件快递')
  await screen.tap('修改模板名称')
  await screen.type('请输入模板名称', '小件加急')
  screen.hold('/store/store/transport/list')
  await screen.tap('保存')
  await screen.tap('小件加急')
  await screen.tap('按体积', { near: '计价方式' })
  await screen.tap('保存')
  const saved = screen.platform.db(freightTemplates).find({ transName: '小件加急' })
  expect(saved).toMatchObject({ shopId: 1, transType: 3 })
})

test('saves the chosen template in the record of the goods', async () => {
  const screen = await openPage('/pagesA/myStore/editProd', { as: 'seller' })
  const open = async (deliveryTemplateId: string) => {
    globalStore.shop.setProdInfo({ prodName: '茶', freightConfig: 1, deliveryTemplateId })
    nav.push('/pagesA/myStore/feeTemplateList')
    await screen.see('按重量计费')
  }
  await open('2')
  expect(screen.query('[aria-checked=true]')!.textContent).toContain('按重量计费')
  await screen.back()
  await open('99')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['请选择运费模板'])
  await screen.tap('大件物流')
  expect(screen.text()).toContain('首体积m³')
  await screen.tap('确定')
  expect(globalStore.shop.prodInfo).toMatchObject({ prodName: '茶', freightConfig: 2, deliveryTemplateId: 3 })
})
