/** The roles of a user in the market, and the states of the cars they sell. */
import type { UsedCar } from '@/api/cars'
import type { UsedCarUser } from '@/api/carStores'
import { buildUrl } from '@/kit/nav'

export interface Badge {
  text: string
  icon: string
  arrow: string
  /** Where a tap leads. */
  to?: string
}

const icon = (name: string) => `/static/usedCar/${name}.png`

export const isVerified = (user: UsedCarUser | undefined) => Number(user?.isReal) === 1
export const isDealer = (user: UsedCarUser | undefined) => Number(user?.businessCertification) === 1

/** A dealer without a verified name has two badges. */
export function badgesOf(user: UsedCarUser | undefined): Badge[] {
  if (!user) return []
  const badges: Badge[] = []
  if (!isVerified(user))
    badges.push({ text: '未进行认证', icon: icon('no-real'), arrow: '/static/icon/more.png', to: '/pagesA/usedCar/mine/realName' })
  else if (!isDealer(user)) badges.push({ text: '已认证', icon: icon('real'), arrow: icon('more-blue') })
  if (isDealer(user)) badges.push({ text: '已认证', icon: icon('shop-real'), arrow: icon('shop-more') })
  return badges
}

/** The page behind "我要入驻" for a verified user: application form, approved data, or review status. */
export function applicationPage({ businessCertification, businessId }: UsedCarUser): string | undefined {
  return [
    '/pagesA/usedCar/creatShop/applyStore',
    buildUrl('/pagesA/usedCar/creatShop/applyStoreInfo', { businessId }),
    buildUrl('/pagesA/usedCar/creatShop/applyStoreStatus', { status: 2 }),
    buildUrl('/pagesA/usedCar/creatShop/applyStoreStatus', { status: 3, businessId }),
  ][Number(businessCertification ?? 0)]
}

export type ListingAction = 'view' | 'edit' | 'launch' | 'withdraw' | 'recall' | 'remove'

interface ListingState {
  text: string
  color: string
  actions: ListingAction[]
}

/** By the `status` of the car. */
const listingStates: ListingState[] = [
  { text: '已下架', color: 'var(--text-light)', actions: ['remove', 'edit', 'launch'] },
  { text: '已上架', color: 'var(--link)', actions: ['view', 'withdraw'] },
  { text: '审核中', color: 'var(--warning)', actions: ['view', 'recall'] },
  { text: '审核失败', color: 'var(--alert)', actions: ['view', 'remove', 'edit'] },
]

export const listingState = ({ status }: Pick<UsedCar, 'status'>): ListingState =>
  listingStates[Number(status ?? 0)] ?? { text: '', color: '', actions: [] }
