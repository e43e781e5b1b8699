/** The hotlines of the couriers, by company code. */
const hotlines: Partial<Record<string, string>> = {
  shunfeng: '95338',
  yuantong: '95554',
  zhongtong: '95311',
  shentong: '95543',
  yunda: '95546',
  jd: '950616',
  ems: '11183',
  youzhengguonei: '11183',
  debangkuaidi: '95353',
  jtexpress: '956025',
}

export const hotlineOf = (deliveryCode = '') => (Object.hasOwn(hotlines, deliveryCode) ? hotlines[deliveryCode] : undefined)
