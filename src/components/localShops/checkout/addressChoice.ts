/** The user's addresses that the riders or staff of a shop can reach. One of them is chosen in the `AddressSheet`. */
import { markRaw, ref, shallowRef } from 'vue'
import type { UserAddress } from '@/api/addresses'
import type { RangeAddresses } from '@/api/localShops'
import type { Loading } from '@/core/loaded'
import { dataOf, isSameId, type ApiResponse, type Id } from '@/core/request'
import { bus, useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'

type FindAddresses = () => Promise<ApiResponse<RangeAddresses>>

/** The event with which the address editor reports a saved address. The editor waits until the page has updated its addresses. */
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
  /**
   * Loads the addresses unless they are known, and resolves with whether they are. After a failure, the next call tries again.
   */
  async function ensureLoaded() {
    loading ??= load()
    const isKnown = await loading
    if (!isKnown) loading = undefined
    return isKnown
  }
  function reload() {
    loading = undefined
    return ensureLoaded()
  }
  useBus('addressSavedLate', () => void (loading && reload()))
  return { addresses, loaded: markRaw({ state, load: ensureLoaded }), ensureLoaded, reload }
}

/** Whether an order would go to the same place and person. Another default address changes the status of both, but no order. */
const isSameReceiver = (one: UserAddress | undefined, other: UserAddress | undefined) =>
  JSON.stringify({ ...one, status: undefined }) === JSON.stringify({ ...other, status: undefined })

/** `onChanged` is called when another address is chosen or the chosen one was edited, but not when `prepare` chooses one. */
export function useAddressChoice(find: FindAddresses, savedEvent: SavedEvent, onChanged: () => void) {
  const { addresses, loaded, ensureLoaded, reload } = useRangeAddresses(find)
  const chosen = shallowRef<UserAddress>()
  const isChoosing = ref(false)

  /** Chooses the first address within reach, unless one is already chosen. */
  async function prepare() {
    const isKnown = await ensureLoaded()
    const { Y } = addresses.value
    if (isKnown) chosen.value = Y.find(hasId(chosen.value?.id)) ?? Y[0]
    return isKnown
  }

  async function chooseFirst() {
    const before = chosen.value
    await prepare()
    if (!isSameReceiver(chosen.value, before)) onChanged()
  }
  function open() {
    isChoosing.value = true
    return chooseFirst()
  }

  function choose(address: UserAddress | undefined) {
    isChoosing.value = false
    if (isSameReceiver(address, chosen.value)) return
    chosen.value = address
    onChanged()
  }

  useBus(savedEvent, async (id) => {
    const isLoaded = await reload()
    // Other pages below the editor reload their addresses too, but don't choose the new one.
    if (!isChoosing.value) return
    const { Y, N } = addresses.value
    if (isLoaded) choose(Y.find(hasId(id)) ?? Y[0])
    // Without this message, the buyer would expect the order at the saved address. It replaces the one about a cleared time.
    if (isLoaded && N.some(hasId(id))) toast('该地址超出配送范围，请核对订单信息', 3000)
    bus.emit('addressChoosePopupUpdateFinish')
  })
  useBus('addressSavedLate', async () => {
    if (!chosen.value || !(await ensureLoaded())) return
    // The chosen address may have been edited. If it is out of reach now, only the buyer can tell which one to use instead.
    const latest = addresses.value.Y.find(hasId(chosen.value.id))
    if (isSameReceiver(latest, chosen.value)) return
    chosen.value = latest
    onChanged()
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
