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

/** The address that a list hands over in the query. */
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

/** Tells the order pages of a saved address, and goes back once one of them shows it. */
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
  // A page that cannot reload its addresses must not hold the person here.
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

/** How many pages lie between the editor and the page that uses a new address. */
const pagesBack: Record<string, number> = {
  'takeout/address/index': 2,
  'lifeServices/address/index': 2,
  'takeout/address/search': 3,
  'lifeServices/address/search': 3,
}

/** Leaves the editor after a save. The returned function ends what may still be waiting. */
export function leaveEditor(fromPage: string | undefined, id: Id, isNew: boolean): () => void {
  if (fromPage === 'takeoutAddressChoosePopup') return followOrderPage(id)
  const pages = isNew && pagesBack[fromPage ?? '']
  if (pages) bus.emit('addNewAddress')
  nav.back(pages || 1)
  return () => {}
}
