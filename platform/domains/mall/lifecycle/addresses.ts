import type { OrderShippingInfo } from '@/api/afterSales'
import type { OrderReceiverInfo } from '@/api/orders'
import type { Platform } from '../../../platform'
import { userAddresses } from '../../places/addressBook'
import { shops } from '../records/goods'
import { pickupPersons, showWarehouse, warehouseStores } from '../records/stores'
import type { Order, OrderLine } from '../records/orderTypes'
import { shipFromAddresses } from '../records/shopSettings'

/** Reads the receiver from the user's address book. Only the id that the app sends is used. */
export function readReceiver({ db }: Pick<Platform, 'db'>, userId: number, sent?: Partial<OrderReceiverInfo> | null): OrderReceiverInfo {
  const stored = db(userAddresses).need(sent?.confirm_id, '请选择收货地址', { userId })
  const { street_id: _, street_name, ...region } = stored.address
  return {
    ...region,
    confirm_id: stored.id,
    user_id: userId,
    confirm_person: stored.consignee,
    confirm_phone: stored.phone,
    lon: String(stored.longitude),
    lat: String(stored.latitude),
    address: `${street_name}${stored.info}`,
  }
}

/** The pick-up person from the user's own list. Name and phone are empty until one is chosen. */
export function toPickupReceiver({ db }: Pick<Platform, 'db'>, userId: number, pickupId?: number | string): OrderReceiverInfo {
  const person = pickupId ? db(pickupPersons).need(pickupId, '请选择提货人', { userId }) : undefined
  return {
    confirm_id: userId,
    user_id: userId,
    confirm_person: person?.userName ?? '',
    confirm_phone: person?.phone ?? '',
    pickupId: person?.id ?? '',
  }
}

const warehouses = [
  { areaName: '余杭区', address: '仓前街道良睦路1399号' },
  { areaName: '萧山区', address: '建设一路66号' },
  { areaName: '滨江区', address: '长河路590号' },
]

/**
 * The address that a shop ships from and takes returns at: the one that `line` was sent from, or else the default. Warehouse goods
 * are returned to their warehouse.
 */
export function returnAddressOf(
  { db }: Pick<Platform, 'db'>,
  { kind, storeId: shopId }: Pick<Order, 'kind' | 'storeId'>,
  line?: OrderLine,
): OrderShippingInfo {
  const warehouse = kind === 'warehouse' && db(warehouseStores).get(shopId)
  if (warehouse) {
    const { warehouseName, phone, city, district, street } = warehouse
    return { deliveryPerson: warehouseName, deliveryPhone: phone, provinceName: '', cityName: city, areaName: district, address: street }
  }
  const shipFrom = db(shipFromAddresses).find({ shopId, id: line?.shipFromId }) ?? db(shipFromAddresses).find({ shopId, isDefault: true })
  if (shipFrom) {
    const { contactPerson, contactNumber, provinceName, cityName, areaName, address } = shipFrom
    return { deliveryPerson: contactPerson, deliveryPhone: contactNumber, provinceName, cityName, areaName, address }
  }
  return {
    deliveryPerson: '售后仓库',
    deliveryPhone: `0571-8800${String(shopId).padStart(4, '0')}`,
    provinceName: '浙江省',
    cityName: '杭州市',
    ...warehouses[shopId % warehouses.length]!,
  }
}

/** The shop of an order as the buyer sees it. A warehouse comes with its address for the pick-up. */
export function findStore({ db }: Platform, { kind, storeId }: Order) {
  const warehouse = kind === 'warehouse' && db(warehouseStores).get(storeId)
  if (warehouse) {
    const { businessName, storeBannerId, phone, longitude, latitude, address } = showWarehouse(warehouse)
    return { name: businessName, picture: storeBannerId, phone, longitude, latitude, address }
  }
  const shop = db(shops).get(storeId)
  return { name: shop?.businessName ?? '', picture: shop?.storeBannerId ?? '' }
}

/** Whether an order matches a search by product name, shop name or order number. */
export function matchesSearch(typed: string, platform: Platform, order: Order, lines = order.lines): boolean {
  const words = typed.toLowerCase().split(/\s+/).filter(Boolean)
  if (!words.length) return true
  const texts = [order.orderNumber, findStore(platform, order).name, ...lines.map(({ goods }) => goods.prodName)]
  return words.every((word) => texts.some((text) => text.toLowerCase().includes(word)))
}
