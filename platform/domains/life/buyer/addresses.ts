import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { distanceTo, kilometres } from '../../localShops/nearby'
import { userAddresses, type StoredAddress } from '../../places/addressBook'
import { life } from '../family'
import type { LifeShop } from '../records/shops'
import type { Contact, Ticket } from '../records/tickets'

/** The address on one line, as the booking page sends it. */
const toAddressText = ({ address: { province_name, city_name, area_name, street_name }, info }: StoredAddress) =>
  [province_name, city_name, area_name, street_name, info].join('')

export function contactAt(platform: Platform, shop: LifeShop, address: StoredAddress): Contact {
  if (kilometres(shop, address) > life.serviceRadiusOf(platform, shop)) throw refuse('该地址超出商家的服务范围，请重新选择')
  return { userName: address.consignee, phone: address.phone, address: toAddressText(address), distance: distanceTo(shop, address) }
}

/** Reads the contact of an appointment. The address must come from the customer's address book, or stay as it was. */
export function readContact(platform: Platform, userId: number, shop: LifeShop, { contact }: Ticket, sent: unknown): Contact {
  const { userName, phone, address } = Object(sent) as Record<string, unknown>
  const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '')
  if (!text(userName) || !text(phone) || !text(address)) throw refuse('请填写完整预约人信息')
  const people = { userName: text(userName).slice(0, 30), phone: text(phone).slice(0, 20) }
  if (contact && text(address) === contact.address) return { ...contact, ...people }
  const savedAddress = platform.db(userAddresses).find((one) => one.userId === userId && toAddressText(one) === text(address))
  if (!savedAddress) throw refuse('请从地址簿中选择上门地址')
  return { ...contactAt(platform, shop, savedAddress), ...people }
}
