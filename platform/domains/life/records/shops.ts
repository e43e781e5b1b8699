/*
 * Defines the shop record for life services and fills its table from the demo catalogue. Where a
 * shop works is derived from the services it sells, not stored in the catalogue separately. Only
 * the first shop gets an owner and the owner's papers.
 */
import type { OwnerPapers } from '@/api/shops'
import { demoPictures } from '../../../demoPictures'
import { table } from '../../../records'
import { demoPosition } from '../../localShops/nearby'
import type { LocalShop } from '../../localShops/records'
import { demoUser } from '../../people/records'
import { coverPicture, demoShops, servicesOf, type DemoShop } from './catalogue'

/** Where services take place: 1 at the shop, 2 at the customer's door. A shop may offer both (3). */
export type ServiceLocation = 1 | 2 | 3

export interface LifeShop extends LocalShop, Partial<OwnerPapers> {
  serviceType: ServiceLocation
  brief?: string
  /** Certificates: picture addresses joined with ",". */
  cert?: string
  provinceName?: string
  provinceId?: number
  cityName?: string
  cityId?: number
  areaName?: string
  areaId?: number
  street?: string
}

/**
 * Collects the distinct service types of the shop: {1, 2} gives 3, while {2} gives 2. The shop
 * must have at least one service, because the `!` below hides an undefined result.
 */
const serviceLocationOf = (shop: DemoShop): ServiceLocation => {
  const ways = new Set(servicesOf(shop).map(({ serviceType }) => serviceType))
  return ways.size > 1 ? 3 : [...ways][0]!
}

const ownersPapers = {
  brief: '十年家政经验，准时上门，不满意免费返工。',
  provinceName: '浙江省',
  provinceId: 330000,
  cityName: '杭州市',
  cityId: 330100,
  areaName: '西湖区',
  areaId: 330106,
  street: '翠苑街道',
  address: '文三路478号华星时代广场1楼',
  storeOwer: '林夏',
  storeOwerCard: '330106199003070028',
  licenseLegalIdcardImageId: demoPictures.identityCards[0]!,
  licenseLegalIdcardImage2Id: demoPictures.identityCards[1]!,
  bankName: '招商银行',
  bankAccountName: '林夏',
  bankCAccount: '6225880100001234',
  bankAccountPermit: demoPictures.papers.bankAccount,
}

/**
 * The first shop belongs to the demo seller and the rest have owner 0. `isAuditing` 2 means
 * approved, which the console login requires. `ownersPapers` is spread last, so its values win
 * over fields of the same name set before it.
 */
export const lifeShops = table<LifeShop>('lifeShops', () =>
  demoShops.map((shop, index) => ({
    id: shop.id,
    ownerId: index ? 0 : demoUser.seller,
    businessName: shop.businessName,
    businessType: '1',
    serviceType: serviceLocationOf(shop),
    logoPic: shop.logoPic,
    background: coverPicture(shop.kind),
    isAuditing: 2,
    // No real phone number has this prefix.
    phone: `000-4${String(index).padStart(6, '0')}`,
    licenseImageId: demoPictures.licences[0]!,
    cert: demoPictures.licences[0]!,
    ...demoPosition(index),
    ...(index === 0 && ownersPapers),
  })),
)
