/** How a page gets one of the store's ship-from addresses from their book. */
import { onScopeDispose } from 'vue'
import type { StoreDeliveryAddress } from '@/api/storeFreight'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'

const CHOSEN = 'chooseMyAddress'

/** After a reload, the page below the book is built only once the book has closed. */
let unheard: { asker?: string; address: StoreDeliveryAddress } | undefined

/** For the book: hands an address to the page below, and closes. */
export function giveShipFrom(address: StoreDeliveryAddress) {
  unheard = { asker: nav.pages().at(-2)?.url, address }
  bus.emit(CHOSEN, address)
  nav.back()
}

/** For the page that needs one: opens the book. */
export function useShipFrom(take: (address: StoreDeliveryAddress) => void) {
  function hear(address: StoreDeliveryAddress) {
    unheard = undefined
    take(address)
  }
  if (unheard && unheard.asker === nav.current()?.url) hear(unheard.address)
  onScopeDispose(() => bus.off(CHOSEN, hear))
  return () => {
    bus.once(CHOSEN, hear)
    nav.push('/pagesA/myStore/receivAddress')
  }
}
