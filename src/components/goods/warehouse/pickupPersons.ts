/** The people who pick up a user's goods at the warehouses. */
import type { OrderReceiverInfo } from '@/api/orders'
import type { PickupPerson } from '@/api/warehouse'

export const isDefaultPerson = ({ isDefault }: Pick<PickupPerson, 'isDefault'>) => Number(isDefault) === 1

/** Hides only the fourth to sixth digit: "138****45678". */
export const maskPickupPhone = (phone = '') => phone && `${phone.slice(0, 3)}****${phone.slice(6)}`

/** The recipient in an order. The address is empty, because the goods are picked up. */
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
