/** The persons who pick a user's goods up at the warehouses. */
import type { OrderReceiverInfo } from '@/api/orders'
import type { PickupPerson } from '@/api/warehouse'

export const isDefaultPerson = ({ isDefault }: Pick<PickupPerson, 'isDefault'>) => Number(isDefault) === 1

/** "138****45678": only the three digits behind the first three are hidden. */
export const maskPickupPhone = (phone = '') => phone && `${phone.slice(0, 3)}****${phone.slice(6)}`

/** A person as an order names them. Goods that are picked up go to no address. */
export const toReceiver = ({ id, userId, userName, phone }: PickupPerson): OrderReceiverInfo & { pickupId: PickupPerson['id'] } => ({
  confirm_id: userId,
  confirm_person: userName,
  confirm_phone: phone,
  pickupId: id,
  province_id: '',
  city_id: '',
  area_id: '',
  lon: '',
  lat: '',
  address: '',
})
