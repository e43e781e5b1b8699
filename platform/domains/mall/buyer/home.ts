import type { ActivityPopupEntry, CarouselEntry } from '@/api/home'
import { demoPictures } from '../../../demoPictures'
import type { Platform } from '../../../platform'
import { table } from '../../../records'
import { ok } from '../../../replies'
import { demoUser } from '../../people/records'
import { userCoupons } from '../../money/couponRecords'

interface CarouselItem extends CarouselEntry {
  id: number
}

/** Each banner links to what it shows. */
const carousel = table<CarouselItem>('carousel', () =>
  [
    '/pages/productList/index?tag=hot',
    '/pages/productList/index?categoryId=10000',
    '/pages/productList/index?categoryId=120000',
    '/pages/productList/index?categoryId=80000',
    '/pagesA/takeout/index',
  ].map((linkUrl, index) => ({ carouselImages: demoPictures.banners[index]!, linkUrl, isTarbarPage: 0 })),
)

/** An announcement on the home tab. Type 1 is a notice, type 2 shows coupons that the user has received. */
export interface Activity {
  id: number
  type: 1 | 2
  title: string
  /** The text of a notice; empty for coupons. */
  content: string
}

const activities = table<Activity>('activities', () => [
  {
    type: 1,
    title: '欢迎来到 Orvane',
    content: '商城、外卖、同城服务、二手车和二手房，都在首页的服务里。\n\n在“我的”右上角的设置里添加收货地址，下单会更快。',
  },
  { type: 2, title: '新人专享券', content: '' },
])

/** Which announcements each user has already seen. */
const readActivities = table<{ id: number; userId: number; activityId: number }>('readActivities', () =>
  [demoUser.seller, demoUser.buyer].flatMap((userId) => [1, 2].map((activityId) => ({ userId, activityId }))),
)

/** What the home tab shows besides goods: the carousel and announcements. Also the latest app versions. */
export function serveMallHome({ api, db }: Platform) {
  api.get('/allocation/config', 'anyone', () => ok({ androidVersion: '0.1.0', iosVersion: '0.1.0', androidDownloadUrl: '' }))
  api.get('/allocation/config/indexCarousel', 'anyone', () => ok(db(carousel).list()))

  const toPopup = ({ content, ...activity }: Activity, userId: number): ActivityPopupEntry => {
    if (activity.type !== 2) return { ...activity, content }
    const coupons = db(userCoupons).list({ userId, activityId: activity.id })
    const toDay = (time: number) => new Date(time).toLocaleDateString('sv-SE')
    return { ...activity, content: coupons.map(({ endsAt, ...coupon }) => ({ ...coupon, endTime: toDay(endsAt) })) }
  }

  api.post('/activity/list', 'user', ({ user }) => {
    const unread = db(activities).list(({ id }) => !db(readActivities).find({ userId: user.id, activityId: id }))
    // Only users who have received coupons get the announcement about them.
    return ok(unread.map((activity) => toPopup(activity, user.id)).filter(({ content }) => content.length))
  })

  api.post('/activity/popup', 'user', ({ user, number }) => {
    const { id } = db(activities).need(number('activityId'), '活动不存在')
    const read = { userId: user.id, activityId: id }
    if (!db(readActivities).find(read)) db(readActivities).add(read)
    return ok(null)
  })
}
