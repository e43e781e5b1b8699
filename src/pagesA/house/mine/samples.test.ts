import { expect, test } from 'vitest'
import { createPlatform } from '~platform/index'
import { listingsOf } from '~platform/domains/housing/records/listings'
import { openPage } from '~test/page'

/** Pages with sample data respond to every tap. */
test.each<[page: string, ...steps: [tap: string, shown: string | RegExp][]]>([
  ['follow/index', ['管理', /完成[^]*取消关注/], ['取消关注', '暂无关注房源'], ['完成', '管理']],
  ['view/index', ['管理', /完成[^]*删除/], ['全选', '浏览记录为空']],
  ['evaluate/index', ['更多', '设为匿名评价'], ['删除评价', '这是示例内容']],
  ['evaluate/index', ['更多', '删除评价'], ['设为匿名评价', '这是示例内容']],
  ['evaluate/management', ['回复', '立即发布'], ['立即发布', '这是示例内容']],
  [
    'prebook/index',
    ['服务评价', '您对房东的看房服务满意吗'],
    ['1星', '“不满意”'],
    ['2星', '“一般”'],
    ['3星', '“满意”'],
    ['4星', '“很满意！”'],
    ['5星', '“非常满意！”'],
    ['提交', '这是示例内容'],
  ],
  ['prebook/index', ['联系房东', '电话咨询'], ['在线联系', '这是示例内容']],
  ['prebookManage/index', ['同意', '已同意，租客将收到通知'], ['预约详情', '确认租客已看房'], ['电话联系', '00060000000']],
])('the sample page %s responds to %s', async (page, ...steps) => {
  const screen = await openPage(`/pagesA/house/mine/${page}`)
  for (const [tap, shown] of steps) {
    const toastCount = screen.toasts().length
    await screen.tap(tap)
    expect([...screen.toasts().slice(toastCount), screen.text()].join('\n')).toMatch(shown)
  }
})

test.each([
  ['查看更多', '主力户型', 'mainType'],
  ['查看在售列表', '楼栋信息', 'saleRoom'],
  ['更多楼盘详情', '楼盘详情', 'buildingInfo'],
  ['查看更多', '置业顾问', 'propertyConsultant'],
])('on the page of a new building, "%s" in the card "%s" opens %s', async (link, card, page) => {
  const platform = createPlatform()
  const { id } = platform.db(listingsOf.sale).find(({ project }) => !!project)!
  const screen = await openPage(`/pagesA/house/categoryPage/new/detail?id=${id}&type=sale`, { platform })
  const section = screen.queryAll('.cards > section, section').find((one) => one.querySelector('h2')?.textContent === card)!
  await screen.tap([...section.querySelectorAll('button')].find(({ textContent }) => textContent!.trim() === link)!)
  expect(screen.route().path).toBe(`/pagesA/house/categoryPage/new/detailPage/${page}`)
})
