import type { Platform } from '../../platform'
import { ok } from '../../replies'
import { toUserAddress, userAddresses, type StoredAddress } from '../places/addressBook'
import { distanceTo, kilometres } from './nearby'
import type { Family } from './records'

/** The user's addresses: `Y` are within reach of all the shops, `N` are not. */
export function serveReachableAddresses(platform: Platform, family: Family) {
  const { api, db } = platform
  api.post(`${family.prefix}/order/getRangeShop`, 'user', ({ user, list }) => {
    const shops = list('shopIds').map((id) => db(family.shops).need(id, '店铺不存在'))
    // Orders go to the first one unless the user chooses another.
    const own = db(userAddresses)
      .list({ userId: user.id })
      .sort((a, b) => Number(b.isDefault) - Number(a.isDefault))
    const reached = own.filter((address) => shops.every((shop) => kilometres(shop, address) <= family.serviceRadiusOf(platform, shop)))
    const [only, ...others] = shops
    const show = (address: StoredAddress) => ({
      ...toUserAddress(address),
      ...(only && !others.length && { distance: distanceTo(only, address) }),
    })
    return ok({ Y: reached.map(show), N: own.filter((address) => !reached.includes(address)).map(show) })
  })
}
