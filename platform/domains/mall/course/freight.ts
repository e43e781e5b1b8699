import type { TransportFeeRow } from '@/api/storeFreight'
import type { OrderReceiverInfo } from '@/api/orders'
import type { Ground } from '../../../records'
import { sumOf, toCents, type Cents } from '../../money/cents'
import { shops, type Product, type Sku } from '../records/goods'
import type { Order } from '../records/orderTypes'
import { freightTemplates, type FreightTemplate } from '../records/shopBooks'
import { findSku } from '../records/units'

const FREE_FROM = 9900
const FREIGHT = 800
const REMOTE_EXTRA = 1200
const remoteProvinces = ['新疆', '西藏', '青海', '内蒙古', '宁夏', '甘肃', '海南']
/** The platform's own shop sends everything free of charge. */
const OWN_SHOP = 2

/** What the shops that nobody runs ask. */
function usualFreight(shopId: number, value: Cents, province = ''): Cents {
  if (shopId === OWN_SHOP) return 0
  const extra = remoteProvinces.some((name) => province.startsWith(name)) ? REMOTE_EXTRA : 0
  return (value >= FREE_FROM ? 0 : FREIGHT) + extra
}

export interface SentGoods {
  product: Product
  sku: Sku
  num: number
  total: Cents
}

const measures: Record<FreightTemplate['transType'], (sku: Sku) => number> = {
  1: () => 1,
  2: ({ weight = 0 }) => weight,
  3: ({ volume = 0 }) => volume,
}

/** What a template asks for goods on their way to a city. */
export function templateFreight(template: FreightTemplate, goods: SentGoods[], cityId: unknown): Cents {
  const isFree = Number(template.freePostageStatus) === 1 && template.freePostage !== ''
  if (isFree && sumOf(goods, ({ total }) => total) >= toCents(template.freePostage)) return 0
  const [everywhere, ...cities] = JSON.parse(template.transExpressInfo) as TransportFeeRow[]
  const row =
    cities.find((one) =>
      String(one.cityId ?? '')
        .split(',')
        .includes(String(cityId)),
    ) ?? everywhere
  if (!row) return 0
  const amount = sumOf(goods, ({ sku, num }) => measures[template.transType](sku) * num)
  // Sums of weights such as 0.1 + 0.2 must not begin another kilogram.
  const further = Number(row.transAddWeight) > 0 ? Math.ceil((amount - Number(row.transWeight)) / Number(row.transAddWeight) - 1e-9) : 0
  return toCents(row.transFee) + Math.max(0, further) * toCents(row.transAddFee)
}

/** What a shop asks for sending these goods of its own. Who runs a shop says so for each of its goods. */
export function freightOf(
  { db }: Pick<Ground, 'db'>,
  shopId: number,
  goods: SentGoods[],
  { province_name, city_id }: Partial<OrderReceiverInfo>,
): Cents {
  if (!db(shops).get(shopId)?.ownerId)
    return usualFreight(
      shopId,
      sumOf(goods, ({ total }) => total),
      province_name,
    )
  const byTemplate = new Map<FreightTemplate, SentGoods[]>()
  for (const one of goods) {
    const { freightConfig, deliveryTemplateId } = one.product.terms ?? {}
    const template = Number(freightConfig) === 2 ? db(freightTemplates).get(deliveryTemplateId) : undefined
    if (template) byTemplate.set(template, [...(byTemplate.get(template) ?? []), one])
  }
  return sumOf(byTemplate, ([template, group]) => templateFreight(template, group, city_id))
}

/** The same for an order as it stands. */
export function orderFreight(ground: Pick<Ground, 'db'>, { kind, storeId, lines }: Order, receiver: OrderReceiverInfo): Cents {
  const goods = lines.flatMap(({ goods, total }) => {
    const found = findSku(ground, kind, Number(goods.skuId))
    return found ? { ...found, num: goods.skuNum, total } : []
  })
  return freightOf(ground, storeId, goods, receiver)
}
