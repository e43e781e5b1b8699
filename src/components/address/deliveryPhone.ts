/**
 * Who hands over a parcel may have a mainland mobile number, or one of Hong Kong, Macao or Taiwan written
 * with its code. The calling code that is chosen beside the number plays no part.
 */
export const isDeliveryPhone = (phone: string) => /^(?:(?:\+86|0086)?1[3-9]\d{9}|852\d{8}|853\d{8}|(?:886|0)9\d{8})$/.test(phone)

const WRONG_PHONE = '请填写正确的手机号'

/** For a form: an empty number is told by the same words. */
export const deliveryPhoneRules = <Field extends string>(field: Field) =>
  [
    [field, WRONG_PHONE],
    [field, WRONG_PHONE, isDeliveryPhone],
  ] as const
