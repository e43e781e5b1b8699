/**
 * Accepts mainland mobile numbers, Hong Kong and Macao numbers with their code, and Taiwan mobile numbers (886… or 09…). The
 * calling code selected beside the field is ignored.
 */
export const isDeliveryPhone = (phone: string) => /^(?:(?:\+86|0086)?1[3-9]\d{9}|852\d{8}|853\d{8}|(?:886|0)9\d{8})$/.test(phone)

const WRONG_PHONE = '请填写正确的手机号'

/** Form rules for the field; an empty number gets the same message. */
export const deliveryPhoneRules = <Field extends string>(field: Field) =>
  [
    [field, WRONG_PHONE],
    [field, WRONG_PHONE, isDeliveryPhone],
  ] as const
