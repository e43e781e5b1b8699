import { demoPictures } from '../../demoPictures'
import { table } from '../../records'
import { demoUser } from '../people/records'

/** A store of the takeout or the life services, as its owner's consoles see it. */
export interface LocalShop {
  id: number
  ownerId: number
  businessName: string
  logoPic: string
  /** Takeout: "1" food, "2" a pharmacy. */
  businessType: string
  /** 1 under review, 2 approved, 3 failed. */
  isAuditing: number
}

export const takeoutShops = table<LocalShop>('takeoutShops', () => [
  { ownerId: demoUser.seller, businessName: '林夏的小厨房', logoPic: demoPictures.shops[30]!, businessType: '1', isAuditing: 2 },
])
