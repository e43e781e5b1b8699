import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { native } from '@/kit/native'
import { buildUrl, nav } from '@/kit/nav'
import { buildShareLink } from '@/core/shareCode'
import { findRoute } from './routes'
import { openLaunchLink } from './shareLinks'

vi.mock('@/kit/native', () => ({ native: { launchArguments: vi.fn(), clearLaunchArguments: vi.fn() } }))

const opened: string[] = []

function launchWith(text: string) {
  vi.mocked(native.launchArguments).mockReturnValue(text)
  openLaunchLink()
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  opened.length = 0
  vi.spyOn(nav, 'push').mockImplementation((url, query) => opened.push(buildUrl(url, query)) > 0)
})
afterEach(() => {
  vi.useRealTimers()
})

const houseQuery = 'id=12&type=NEW_HOUSE'
test.each([
  [1, '/pages/commodity/index', 12, 1000, '?ids=12'],
  [1, '/pagesA/usedCar/carDetail', 12, 1000, '?ids=12'],
  [1, '/pagesA/usedCar/carShop', 12, 1000, '?ids=12'],
  [2, '/pagesA/live/shortVideoDetailPage/index', 12, 4000, '?ids=12'],
  [3, '/pagesA/live/liveDetailPage/index', 12, 4000, '?ids=12'],
  [4, '/pages/shop/product', 12, 4000, '?shopId=12'],
  [5, '/pages/commodity/index', 12, 4000, '?ids=12&type=wareHouse'],
  [6, '/pagesA/otherMainPage/index', 12, 4000, '?userId=12'],
  [7, '/pagesA/takeout/store/index', 12, 4000, '?shopId=12'],
  [7, '/pagesA/lifeServices/store/index', 12, 4000, '?shopId=12'],
  [8, '/pagesA/takeout/dish/index', 'shopId=12&prodId=7', 4000, '?shopId=12&prodId=7'],
  [8, '/pagesA/takeout/medicine/index', 'shopId=12&prodId=7', 4000, '?shopId=12&prodId=7'],
  [8, '/pagesA/lifeServices/dish/index', 'shopId=12&prodId=7', 4000, '?shopId=12&prodId=7'],
  [8, '/pagesA/house/categoryPage/new/detail', houseQuery, 4000, `?${houseQuery}`],
  [8, '/pagesA/house/categoryPage/used/detail', houseQuery, 4000, `?${houseQuery}`],
  [8, '/pagesA/house/categoryPage/rent/detail', houseQuery, 4000, `?${houseQuery}`],
  [8, '/pagesA/house/categoryPage/office/detail', houseQuery, 4000, `?${houseQuery}`],
  [9, '/pagesA/otherMainPage/index', 12, 1000, '?userId=12&prodId=7'],
])('a link of type %i opens %s', (shareType, page, shareData, delay, query) => {
  expect(findRoute(page)).toBeDefined()
  launchWith(buildShareLink({ shareDataUrl: page, shareData, shareType, ...(shareType === 9 && { prodId: 7 }) }))
  vi.advanceTimersByTime(delay - 1)
  expect(opened).toEqual([])
  vi.advanceTimersByTime(1)
  expect(opened).toEqual([page + query])
})

test('ignores what a landing page appends to the payload', () => {
  launchWith(`${buildShareLink({ shareDataUrl: '/pages/commodity/index', shareData: 'a}', shareType: 1 })}=&from=wx##`)
  vi.advanceTimersByTime(1000)
  expect(opened).toEqual(['/pages/commodity/index?ids=a%7D'])
})

test.each([
  'orvane://open',
  'orvane://open?{"shareType":1',
  'orvane://open?%',
  'orvane://open?null',
  'orvane://open?{"shareType":7}',
  'orvane://open?{"shareType":1,"shareDataUrl":"https://evil.test/","shareData":1}',
  'orvane://open?{"shareType":10,"shareDataUrl":"/pages/commodity/index","shareData":1}',
  'orvane://open?{"shareType":8,"shareDataUrl":"/pagesA/message/chatPage","shareData":"receiver=7&name=官方客服"}',
  'orvane://open?{"shareType":8,"shareDataUrl":"/pagesA/web_view/h5","shareData":"url=https://evil.test/"}',
  'orvane://open?{"shareType":1,"shareDataUrl":"/pages/commodity/index?isAgent=true","shareData":1}',
  'orvane://open?{"shareType":7,"shareDataUrl":"/pages/commodity/index","shareData":1}',
])('%s opens nothing and is cleared', (text) => {
  launchWith(text)
  vi.advanceTimersByTime(10_000)
  expect(opened).toEqual([])
  expect(native.clearLaunchArguments).toHaveBeenCalledTimes(1)
})
