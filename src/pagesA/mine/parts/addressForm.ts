import type { AddressForm } from '@/api/addresses'
import { readRegion, toAddressRegion } from '@/components/address/region'
import type { Id } from '@/core/reply'
import { bus } from '@/kit/bus'
import { openMask } from '@/kit/feedback'
import { nav, type PageQuery } from '@/kit/nav'

export const emptyAddress = (): AddressForm => ({
  id: '',
  consignee: '',
  phone: '',
  areaCode: '+86',
  title: '',
  status: '0',
  info: '',
  address: toAddressRegion(),
})

export const readAddressQuery = (query: PageQuery): AddressForm => ({
  id: Number(query.id),
  consignee: query.consignee ?? '',
  phone: query.phone ?? '',
  areaCode: query.areaCode || '+86',
  title: query.title ?? '',
  status: query.status === '1' ? '1' : '0',
  info: query.info ?? '',
  address: readRegion(query.address),
})

const ORDER_PAGE_TIME = 10_000

/**
 * Tells the order pages about a saved address, and goes back once one of them has loaded it. Returns a function that stops
 * waiting.
 */
function followOrderPage(id: Id): () => void {
  const mask = openMask('地址正在更新中...')
  const stop = () => {
    clearTimeout(timer)
    bus.off('addressChoosePopupUpdateFinish', finish)
    mask.end()
  }
  const finish = () => {
    stop()
    nav.back()
  }
  // Goes back anyway if the order page can't reload its addresses.
  const timer = setTimeout(finish, ORDER_PAGE_TIME)
  bus.on('addressChoosePopupUpdateFinish', finish)
  for (const event of [
    'addressChoosePopupUpdateAddress',
    'carAddressChoosePopupUpdateAddress',
    'updateOrderAddressChoosePopupUpdateAddress',
  ] as const)
    bus.emit(event, id)
  return stop
}

/** How many pages to go back from the editor to the page that uses the new address. */
const pagesBack: Record<string, number> = {
  'takeout/address/index': 2,
  'lifeServices/address/index': 2,
  'takeout/address/search': 3,
  'lifeServices/address/search': 3,
}

/** Leaves the editor after saving. Returns a function that stops waiting for an order page. */
export function leaveEditor(fromPage: string | undefined, id: Id, isNew: boolean): () => void {
  if (fromPage === 'takeoutAddressChoosePopup') return followOrderPage(id)
  const pages = isNew && pagesBack[fromPage ?? '']
  if (pages) bus.emit('addNewAddress')
  nav.back(pages || 1)
  return () => {}
}
