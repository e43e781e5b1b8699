import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { native } from '@/kit/native'
import { buildUrl, nav } from '@/kit/nav'
import { buildShareLink } from '@/core/shareCode'
import { followLaunchArguments } from './shareLinks'

vi.mock('@/kit/native', () => ({ native: { launchArguments: vi.fn(), clearLaunchArguments: vi.fn() } }))

const opened: string[] = []

function launchWith(text: string) {
  vi.mocked(native.launchArguments).mockReturnValue(text)
  followLaunchArguments()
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

test.each([
  [1, '/pages/commodity/index', 12, 1000, '/pages/commodity/index?ids=12'],
  [1, '/pagesA/usedCar/carDetail', 12, 1000, '/pagesA/usedCar/carDetail?ids=12'],
  [2, '', 12, 4000, '/pagesA/live/shortVideoDetailPage/index?ids=12'],
  [3, '', 12, 4000, '/pagesA/live/liveDetailPage/index?ids=12'],
  [4, '', 12, 4000, '/pages/shop/product?shopId=12'],
  [5, '/pages/commodity/index', 12, 4000, '/pages/commodity/index?ids=12&type=wareHouse'],
  [6, '/pagesA/otherMainPage/index', 12, 4000, '/pagesA/otherMainPage/index?userId=12'],
  [7, '/pagesA/takeout/store/index', 12, 4000, '/pagesA/takeout/store/index?shopId=12'],
  [8, '/pagesA/takeout/dish/index', 'shopId=12&prodId=7', 4000, '/pagesA/takeout/dish/index?shopId=12&prodId=7'],
  [9, '/pagesA/otherMainPage/index', 12, 1000, '/pagesA/otherMainPage/index?userId=12&prodId=7'],
])('a link of type %i opens its page', (shareType, shareDataUrl, shareData, delay, page) => {
  launchWith(buildShareLink({ shareDataUrl, shareData, shareType, ...(shareType === 9 && { prodId: 7 }) }))
  vi.advanceTimersByTime(delay - 1)
  expect(opened).toEqual([])
  vi.advanceTimersByTime(1)
  expect(opened).toEqual([page])
})

test('what a landing page adds behind the payload does not matter', () => {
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
])('%s opens nothing and is cleared', (text) => {
  launchWith(text)
  vi.advanceTimersByTime(10_000)
  expect(opened).toEqual([])
  expect(native.clearLaunchArguments).toHaveBeenCalledTimes(1)
})
