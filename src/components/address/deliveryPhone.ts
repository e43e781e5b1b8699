/**
 * Who hands over a parcel may have a mainland mobile number, or one of Hong Kong, Macao or Taiwan written
 * with its code. The calling code that is chosen beside the number plays no part.
 */
export const isDeliveryPhone = (phone: string) => /^(?:(?:\+86|0086)?1[3-9]\d{9}|852\d{8}|853\d{8}|(?:886|0)9\d{8})$/.test(phone)
