import type { RegionNode } from '@/api/addresses'
import type { ReceiverChange } from '@/api/storeOrders'
import { regionText } from '@/components/address/region'

/** Reads the ids of goods lines from a query, such as "7,8". */
export const readLineIds = (text = ''): number[] => text.split(',').filter(Boolean).map(Number).filter(Number.isFinite)

export interface ReceiverForm {
  consignee: string
  phone: string
  /** From the province down. */
  region: readonly RegionNode[]
  info: string
}

/** The address starts with the names of province, city and district. Couriers don't need the street as a separate level. */
export function toReceiver({ consignee, phone, region, info }: ReceiverForm): ReceiverChange['receiverInfo'] {
  const [province, city, area] = region
  return {
    confirm_id: null,
    confirm_person: consignee,
    confirm_phone: phone,
    province_id: province?.id ?? '',
    city_id: city?.id ?? '',
    area_id: area?.id ?? '',
    lon: '',
    lat: '',
    address: regionText(region.slice(0, 3)) + info,
  }
}
