/** Where the staff or the riders of a shop can come to: the user's addresses in reach, of which one is chosen in the `AddressSheet`. */
import { markRaw, ref, shallowRef } from 'vue'
import type { UserAddress } from '@/api/addresses'
import type { RangeAddresses } from '@/api/localShops'
import type { Loading } from '@/core/loaded'
import { dataOf, isSameId, type ApiResponse, type Id } from '@/core/request'
import { bus, useBus } from '@/kit/bus'

type FindAddresses = () => Promise<ApiResponse<RangeAddresses>>

/** By which the address editor says that it has saved one. It waits until the page has taken it. */
type SavedEvent = 'addressChoosePopupUpdateAddress' | 'carAddressChoosePopupUpdateAddress'

export const hasId = (id: Id | undefined) => (address: UserAddress) => isSameId(address.id, id)

export function useRangeAddresses(find: FindAddresses) {
  const addresses = ref<RangeAddresses>({ Y: [], N: [] })
  const state = ref<Loading['state']['value']>('loading')

  async function load() {
    state.value = 'loading'
    const answer = await dataOf(find())
    if (answer !== undefined) addresses.value = { Y: answer?.Y ?? [], N: answer?.N ?? [] }
    state.value = answer === undefined ? 'failed' : 'shown'
    return answer !== undefined
  }

  let loading: Promise<boolean> | undefined
  /** Loads them unless they are there, and tells whether they are. What has failed is tried again by the next call. */
  async function know() {
    loading ??= load()
    const isKnown = await loading
    if (!isKnown) loading = undefined
    return isKnown
  }
  function renew() {
    loading = undefined
    return know()
  }
  return { addresses, loaded: markRaw({ state, load: know }), know, renew }
}

/** `changed` hears of another address, but not of the one that `prepare` has chosen. */
export function useAddressChoice(find: FindAddresses, savedEvent: SavedEvent, changed: () => void) {
  const { addresses, loaded, know, renew } = useRangeAddresses(find)
  const chosen = shallowRef<UserAddress>()
  const isChoosing = ref(false)

  /** Without another choice, the first one in reach is chosen. */
  async function prepare() {
    const isKnown = await know()
    const { Y } = addresses.value
    if (isKnown) chosen.value = Y.find(hasId(chosen.value?.id)) ?? Y[0]
    return isKnown
  }

  async function chooseFirst() {
    const before = chosen.value?.id
    await prepare()
    if (chosen.value?.id !== before) changed()
  }
  function open() {
    isChoosing.value = true
    return chooseFirst()
  }

  function choose(address: UserAddress | undefined) {
    isChoosing.value = false
    if (JSON.stringify(address) === JSON.stringify(chosen.value)) return
    chosen.value = address
    changed()
  }

  useBus(savedEvent, async (id) => {
    const isLoaded = await renew()
    // Other pages below the editor have the new address too, but have not asked for it.
    if (!isChoosing.value) return
    const { Y } = addresses.value
    if (isLoaded) choose(Y.find(hasId(id)) ?? Y[0])
    bus.emit('addressChoosePopupUpdateFinish')
  })

  return {
    addresses,
    loaded: markRaw({ ...loaded, load: chooseFirst }),
    chosen,
    isChoosing,
    prepare,
    open,
    choose,
    close: () => (isChoosing.value = false),
  }
}
