import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import type { Account } from './accounts'
import { openPage } from './page'

const QUESTION = '确定离开吗？'
const WORDS = '写了半个小时的内容'

/** The page, its text field, and who fills it in. */
const forms: [url: string, field: string, as?: Account][] = [
  ['myStore/editProd?prodId=16', '商品名称', 'seller'],
  ['myStore/editProd', '请输入商品名称', 'seller'],
  ['warehouse/myStore/editProd', '请输入商品名称', 'seller'],
  ['takeoutSeller/editProd', '请输入商品名称', 'seller'],
  ['takeoutSeller/medicineEditProd', '请输入商品名称', 'seller'],
  ['takeoutSeller/editDetailPage?code=1', '请输入说明', 'seller'],
  ['lifeServicesSeller/editProd', '请写明商品名、属性、包含服务内容等关键信息', 'seller'],
  ['live/publish/releaseStatus', '添加正文'],
  ['mine/releaseStatus', '标题'],
  ['createStore/personApplyStore', '请输入店铺名称', 'new'],
  ['takeoutSeller/createStore/personApplyStore', '请输入店铺名称', 'new'],
  ['lifeServicesSeller/createStore/applyStore', '请输入店铺名称', 'new'],
  ['warehouse/applicationInfomation', '请输入姓名', 'new'],
  ['agent/agentApply', '请输入本人姓名', 'new'],
  ['mine/realNameAuthentication', '请输入您的姓名', 'new'],
  ['signUp/index', '请输入企业简介'],
  ['takeoutSeller/storeSetting', '店铺名称', 'seller'],
  ['lifeServicesSeller/shopManage', '店铺简介', 'seller'],
  ['takeoutSeller/addTemplate', '请输入模版名称', 'seller'],
  ['takeoutSeller/addTemplate?code=1&id=10', '模版名称', 'seller'],
  ['orderComment/index?id=1009', '评价内容'],
  ['takeout/mine/evaluate/append?prodCommId=1', '来补充点使用后的真实体验吧，短短几句就行～'],
  ['takeout/mine/help/feedback', '请填写...'],
  ['takeout/store/report?shopId=2', '请详细描述举报内容，平台将为您的信息保密'],
  ['live/report/index?type=0&video_id=1', '提供更多信息有助于举报被快速处理~'],
  ['takeout/order/serveOrder/serve?orderId=3', '必填,请详细填写申请说明'],
  ['takeout/medicine/editMedicineUserInfo', '请填写真实姓名'],
]

test.each(forms)('%s asks before the back key discards what was typed, and only then', async (page, field, as) => {
  const url = `/pagesA/${page}`
  const screen = await openPage(url, { as })
  const { path } = screen.route()
  await screen.back()
  expect(screen.route().path).not.toBe(path)

  nav.push(url)
  await screen.settle()
  await screen.type(field, WORDS)
  await screen.back()
  await screen.see(QUESTION)
  await screen.tap('继续填写')
  expect(screen.text()).not.toContain(QUESTION)
  expect(screen.route().path).toBe(path)
  expect(screen.queryAll<HTMLInputElement>('input, textarea').map(({ value }) => value)).toContain(WORDS)

  await screen.back()
  await screen.tap('离开')
  expect(screen.route().path).not.toBe(path)
})

test('does not ask after the form was sent', async () => {
  const screen = await openPage('/pagesA/live/report/index?type=0&video_id=1')
  await screen.type('提供更多信息有助于举报被快速处理~', WORDS)
  // The page stays open for a moment, so that its message can be read.
  void screen.tap('提交反馈')
  await screen.settle()
  expect(screen.toasts()).toEqual(['举报提交成功'])
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
})

test('does not ask after SKUs were only viewed, but before new prices are discarded', async () => {
  const screen = await openPage('/pagesA/myStore/editProd?prodId=16', { as: 'seller' })
  await screen.tap('添加商品规格')
  await screen.tap('修改')
  await screen.back()
  await screen.tap('批量操作')
  await screen.tap('全选')
  await screen.tap('修改')
  for (const field of ['请输入库存量', '请输入预警量', '请输入商品价格', '请输入直播价格']) await screen.type(field, '9')
  await screen.tap(screen.query('[role=dialog] [type=submit]')!)
  await screen.back()
  await screen.see(QUESTION)
  await screen.tap('离开')
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
})

test.each([
  ['myStore/editProd?prodId=16', '商品主图', '确定'],
  ['myStore/editProd?prodId=16', '商品详情图', '确定'],
  ['myStore/editProd?prodId=16', '添加商品规格', '保存'],
  ['warehouse/myStore/editProd?prodId=100153', '商品详情图', '确定'],
  ['warehouse/myStore/editProd?prodId=100153', '商家承诺服务', '保存'],
  ['warehouse/myStore/editProd?prodId=100153', '添加商品规格', '保存'],
  ['takeoutSeller/editProd?prodId=1001', '商品图', '确定'],
  ['takeoutSeller/editProd?prodId=1001', '添加商品规格', '保存'],
  ['lifeServicesSeller/editProd?prodId=1001', '商品预约', '保存'],
])('%s: does not ask after "%s" was saved as it was', async (page, part, save) => {
  const screen = await openPage(`/pagesA/${page}`, { as: 'seller' })
  const { path } = screen.route()
  await screen.tap(part)
  await screen.tap(save)
  expect(screen.route().path).toBe(path)
  await screen.back()
  expect(screen.text()).not.toContain(QUESTION)
  expect(screen.route().path).not.toBe(path)
})
