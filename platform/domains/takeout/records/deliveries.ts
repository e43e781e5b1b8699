import type { Position } from '@/kit/device/location'
import type { Platform } from '../../../platform'
import { table } from '../../../records'
import { kilometres } from '../../localShops/nearby'
import { toCents, type Cents } from '../../money/cents'
import { listDemoShops, type TakeoutShop } from './shops'

const COOKING_MINUTES = 25

/** Time from the order to the expected arrival for "立即配送". */
export const deliveryDuration = (km: number) => (COOKING_MINUTES + Math.ceil(km * 4)) * 60_000

/** The fee for a band of distances (metres) and weights (kilogrammes). */
export interface DeliveryRule {
  id: number
  storeDeliveryId: number
  distanceMin: number
  distanceMax: number
  weightMin: number
  weightMax: number
  /** Yuan. */
  deliveryFee: number
}

export interface DeliveryTemplate {
  id: number
  shopId: number
  name: string
  /** Kilometres. */
  distanceMax: number
  /** 1 marks the shop's usual template. */
  isUse: 0 | 1
  storeDeliveryRulesList: DeliveryRule[]
}

/** The fees for up to 2, 4 and 6 kilometres. */
const fees = [
  [0, 2, 4],
  [2, 3.5, 6],
  [3, 5, 8],
]

export const demoRules = (templateId: number, [near = 0, middle = 0, far = 0] = fees[1]!): DeliveryRule[] =>
  [near, middle, far].map((deliveryFee, index) => ({
    id: templateId * 10 + index,
    storeDeliveryId: templateId,
    distanceMin: index * 2000,
    distanceMax: (index + 1) * 2000,
    weightMin: 0,
    weightMax: 30,
    deliveryFee,
  }))

export const deliveryTemplates = table<DeliveryTemplate>('deliveryTemplates', ({ db }) => {
  const usual = listDemoShops({ db }).map(({ id, delivertyId }) => ({
    id: delivertyId,
    shopId: id,
    name: '按距离收费',
    distanceMax: 6,
    isUse: 1 as const,
    storeDeliveryRulesList: demoRules(delivertyId, fees[id % fees.length]),
  }))
  const [first] = usual
  return [...usual, { ...first!, id: first!.id + 1, name: '雨雪天气', isUse: 0, storeDeliveryRulesList: demoRules(first!.id + 1, fees[2]) }]
})

/** The delivery range in km of shops without a template. */
const DEFAULT_RADIUS = 6

const templateOf = ({ db }: Pick<Platform, 'db'>, { delivertyId, id }: TakeoutShop) => {
  const template = db(deliveryTemplates).get(delivertyId)
  return template?.shopId === id ? template : undefined
}

export const deliveryRadiusOf = (platform: Pick<Platform, 'db'>, shop: TakeoutShop) =>
  Number(templateOf(platform, shop)?.distanceMax ?? DEFAULT_RADIUS)

interface Parcel {
  km: number
  weight: number
}

function feeFromTemplate(template: DeliveryTemplate | undefined, { km, weight }: Parcel): Cents {
  const bands = [...(template?.storeDeliveryRulesList ?? [])].sort((a, b) => a.distanceMin - b.distanceMin || a.weightMin - b.weightMin)
  const near = bands.filter(({ distanceMin }) => km * 1000 >= distanceMin)
  // Distances beyond the last band cost as much as the last band.
  const fitting = near.filter(({ distanceMax }) => km * 1000 <= distanceMax)
  const band = (fitting.length ? fitting : near).findLast(({ weightMin }) => weight >= weightMin) ?? near.at(-1) ?? bands[0]
  return toCents(band?.deliveryFee ?? 0)
}

/** What a shop charges for a delivery. Goods with a template of their own may raise the fee. */
export function deliveryFee(platform: Pick<Platform, 'db'>, shop: TakeoutShop, parcel: Parcel, ownTemplates: number[] = []): Cents {
  const others = ownTemplates.flatMap((id) => platform.db(deliveryTemplates).list({ id, shopId: shop.id }))
  return Math.max(...[templateOf(platform, shop), ...others].map((template) => feeFromTemplate(template, parcel)))
}

export const parcelTo = (shop: Position, place: Position | undefined, weight = 0): Parcel => ({
  km: place ? kilometres(shop, place) : 0,
  weight,
})
