import type { Cents } from '../../money/cents'

const FREE_FROM = 9900
const FREIGHT = 800
const REMOTE_EXTRA = 1200
const remoteProvinces = ['新疆', '西藏', '青海', '内蒙古', '宁夏', '甘肃', '海南']
/** The platform's own shop sends everything free of charge. */
const OWN_SHOP = 2

/** What a shop asks for sending goods of this value to a province. */
export function freightOf(shopId: number, value: Cents, province = ''): Cents {
  if (shopId === OWN_SHOP) return 0
  const extra = remoteProvinces.some((name) => province.startsWith(name)) ? REMOTE_EXTRA : 0
  return (value >= FREE_FROM ? 0 : FREIGHT) + extra
}
