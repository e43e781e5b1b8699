import { expect, test } from 'vitest'
import { createPlatform } from '~platform/index'
import { listingsOf } from '~platform/domains/housing/records/listings'
import { demoUser } from '~platform/domains/people/records'
import { openPage, type Screen } from '~test/page'

const LISTINGS = '/pagesA/house/mine/houseManagement/index'

/** Gives the seller one private listing for rent in each state, with the titles "第1套" to "第5套". */
function prepare() {
  const platform = createPlatform()
  const rent = platform.db(listingsOf.rent)
  const own = rent.list(({ ownerId, release }) => ownerId === demoUser.seller && release.properties.publishType === 1)
  const states = [2, 0, 1, 3, 5] as const
  const houses = states.map((state, at) => {
    const house = own.find(({ status }) => status === state)!
    house.release.properties.title = `第${at + 1}套`
    if (house.refuseReason) house.refuseReason = '照片不清晰'
    return house
  })
  for (const house of own) if (!houses.includes(house)) rent.remove(house.id)
  return { platform, rent, houses }
}

const cards = (screen: Screen) =>
  Object.fromEntries(
    screen.queryAll('.own').map((card) => {
      const [house, ...acts] = [...card.querySelectorAll('button')].map(({ textContent }) => textContent!.trim())
      return [/第.套/.exec(house!)![0], [card.querySelector('.state')!.textContent, ...acts].join(' ')]
    }),
  )

test('a listing offers the actions its state allows, and each action updates the record and the list', async () => {
  const { platform, rent, houses } = prepare()
  const screen = await openPage(LISTINGS, { as: 'seller', platform })
  expect(cards(screen)).toEqual({
    第1套: '展示中 删除 编辑房源 立即下架',
    第2套: '审核失败 删除 编辑房源 重新发布',
    第3套: '待审核 取消审核',
    第4套: '已出租',
    第5套: '下架 删除 编辑房源 重新上架',
  })
  await screen.see('照片不清晰')
  const noted = screen.queryAll('.own').filter(({ textContent }) => textContent!.includes('预计将在7个工作日内反馈'))
  expect(noted.map(({ textContent }) => /第.套/.exec(textContent!)?.[0])).toEqual(['第3套'])

  const act = async (name: string, house: string, answer?: string) => {
    const card = screen.queryAll('.own').find(({ textContent }) => textContent!.includes(house))!
    await screen.tap([...card.querySelectorAll('button')].find(({ textContent }) => textContent!.trim() === name)!)
    if (answer) await screen.tap(answer)
  }
  await act('立即下架', '第1套', '取消')
  expect(houses[0]!.status).toBe(2)
  await act('立即下架', '第1套', '确定下架')
  await act('取消审核', '第3套')
  await act('重新上架', '第5套')
  await act('删除', '第2套', '确定')
  expect(houses.map(({ id }) => rent.get(id)?.status)).toEqual([5, undefined, 5, 3, 2])
  expect(cards(screen)).toEqual({
    第1套: '下架 删除 编辑房源 重新上架',
    第3套: '下架 删除 编辑房源 重新上架',
    第4套: '已出租',
    第5套: '展示中 删除 编辑房源 立即下架',
  })

  // A listing that has passed review is shown again at once. The other one never has, so it is reviewed first.
  await act('重新上架', '第1套')
  expect([houses[0]!.status, screen.toasts().at(-1)]).toEqual([2, '已重新上架'])
  await act('重新上架', '第3套')
  expect([houses[2]!.status, screen.toasts().at(-1)]).toEqual([1, '已提交，请等待审核'])

  // The home has been rented out in the meantime.
  houses[4]!.status = 3
  await act('立即下架', '第5套', '确定下架')
  expect([screen.toasts().at(-1), cards(screen).第5套]).toEqual(['房源状态已更新，请刷新后重试', '已出租'])
})

test('shows why a listing was rejected on every page of its form, until it passes review', async () => {
  const { platform, houses } = prepare()
  const [, refused, , , down] = houses
  const screen = await openPage(LISTINGS, { as: 'seller', platform })
  await screen.tap('重新发布', { near: '第2套' })
  await screen.see(/房源信息[^]*照片不清晰/)
  await screen.tap('下一步')
  await screen.see(/房产认证[^]*照片不清晰/)
  await screen.tap('提交')
  await screen.see('认证信息正在审核')
  platform.schedule.advance(10_000)
  await screen.tap('查看我的房源')
  await screen.see('第2套')
  expect([cards(screen).第2套, refused!.status, down!.status]).toEqual(['展示中 删除 编辑房源 立即下架', 2, 5])
  expect(screen.text()).not.toContain('照片不清晰')
})

test('refreshes the list after returning from a listing', async () => {
  const { platform, houses } = prepare()
  const screen = await openPage(LISTINGS, { as: 'seller', platform })
  await screen.tap('第3套')
  houses[2]!.status = 2
  await screen.back()
  expect(cards(screen).第3套).toBe('展示中 删除 编辑房源 立即下架')
})

test('each tab loads its state for the chosen kind of listing', async () => {
  const screen = await openPage(LISTINGS, { as: 'seller', platform: prepare().platform })
  const asked = (ilk: string) => screen.sent.last(`/house/userRelease${ilk}List/1/10`)?.body
  expect(asked('Rent')).toEqual({ propertyStatus: [] })
  await screen.tap('已下架')
  expect(asked('Rent')).toEqual({ propertyStatus: [5] })
  expect(Object.keys(cards(screen))).toEqual(['第5套'])
  await screen.tap('出售')
  expect(asked('Sale')).toEqual({ propertyStatus: [5] })
  await screen.see('万')
  await screen.gone('元/月')
})
