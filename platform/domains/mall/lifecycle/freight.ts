import type { TransportFeeRow } from '@/api/storeFreight'
import type { OrderReceiverInfo } from '@/api/orders'
import type { DataContext } from '../../../records'
import { sumOf, toCents, type Cents } from '../../money/cents'
import { shops, type Product, type Sku } from '../records/goods'
import type { Order } from '../records/orderTypes'
import { freightTemplates, type FreightTemplate } from '../records/shopSettings'
import { findSku } from '../records/skus'

const FREE_SHIPPING_MINIMUM = 9900
const FREIGHT = 800
const REMOTE_EXTRA = 1200
const remoteProvinces = ['新疆', '西藏', '青海', '内蒙古', '宁夏', '甘肃', '海南']
/** The platform's own shop, which ships free of charge. */
const OWN_SHOP = 2

/** The freight of shops without an owner, which have no freight templates. */
function standardFreight(shopId: number, value: Cents, province = ''): Cents {
  if (shopId === OWN_SHOP) return 0
  const extra = remoteProvinces.some((name) => province.startsWith(name)) ? REMOTE_EXTRA : 0
  return (value >= FREE_SHIPPING_MINIMUM ? 0 : FREIGHT) + extra
}

export interface ShippedGoods {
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

/** The freight for goods sent to a city, by a freight template. */
export function templateFreight(template: FreightTemplate, goods: ShippedGoods[], cityId: unknown): Cents {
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
  // Without the 1e-9, rounding errors such as in 0.1 + 0.2 would be charged as another kilogram.
  const further = Number(row.transAddWeight) > 0 ? Math.ceil((amount - Number(row.transWeight)) / Number(row.transAddWeight) - 1e-9) : 0
  return toCents(row.transFee) + Math.max(0, further) * toCents(row.transAddFee)
}

/** The freight that a shop charges for these goods. Shops with an owner set a freight template for each product. */
export function freightOf(
  { db }: Pick<DataContext, 'db'>,
  shopId: number,
  goods: ShippedGoods[],
  { province_name, city_id }: Partial<OrderReceiverInfo>,
): Cents {
  if (!db(shops).get(shopId)?.ownerId)
    return standardFreight(
      shopId,
      sumOf(goods, ({ total }) => total),
      province_name,
    )
  const byTemplate = new Map<FreightTemplate, ShippedGoods[]>()
  for (const one of goods) {
    const { freightConfig, deliveryTemplateId } = one.product.terms ?? {}
    const template = Number(freightConfig) === 2 ? db(freightTemplates).get(deliveryTemplateId) : undefined
    if (template) byTemplate.set(template, [...(byTemplate.get(template) ?? []), one])
  }
  return sumOf(byTemplate, ([template, group]) => templateFreight(template, group, city_id))
}

/** The freight of an existing order if it went to this receiver. */
export function orderFreight(context: Pick<DataContext, 'db'>, { kind, storeId, lines }: Order, receiver: OrderReceiverInfo): Cents {
  const goods = lines.flatMap(({ goods, total }) => {
    const found = findSku(context, kind, Number(goods.skuId))
    return found ? { ...found, num: goods.skuNum, total } : []
  })
  return freightOf(context, storeId, goods, receiver)
}
