import { computed, ref } from 'vue'
import { listUserAddresses } from '@/api/addresses'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf, isSameId, type Id } from '@/core/request'
import { getToken } from '@/core/tokens'
import { isDefaultAddress, readAddress, regionNames, usualAddress, type ReadAddress } from './region'

const textOf = ({ address, info = '' }: ReadAddress) => regionNames(address) + info

/**
 * Where goods would go, as pages before the checkout show it: the address chosen there, or else the default one.
 * `orFirst` takes the first address where none is the default.
 */
export function useDeliveryAddress({ orFirst = false } = {}) {
  const chosenId = ref<Id>()
  const addressId = ref<Id>('')
  const shownText = ref('')
  /** There is none to go to. Nobody can say so before the address book has come. */
  const lacksAddress = ref(false)
  const isChoosingAddress = ref(false)

  function show(address: ReadAddress | undefined) {
    addressId.value = address?.id ?? ''
    shownText.value = address ? textOf(address) : ''
    lacksAddress.value = !address
  }

  const {
    state,
    load: loadAddress,
    retry,
  } = useRetriedLoad(async () => {
    const addresses = getToken() ? await dataOf(listUserAddresses()) : null
    if (addresses === undefined) return false
    const rows = (addresses ?? []).map(readAddress)
    const chosen = chosenId.value && rows.find(({ id }) => isSameId(id, chosenId.value))
    show(chosen || (orFirst ? usualAddress(rows) : rows.find(isDefaultAddress)))
    return true
  })

  function chooseAddress(address: ReadAddress) {
    isChoosingAddress.value = false
    chosenId.value = address.id
    show(address)
  }

  const hasFailed = computed(() => !shownText.value && state.value === 'failed')
  /** Stands where the address does, and takes taps. */
  const addressText = computed(() => {
    if (hasFailed.value) return '收货地址加载失败，点击重试'
    return shownText.value || (lacksAddress.value ? (orFirst ? '填写收货地址' : '请选择收货地址') : '')
  })
  function tapAddress() {
    if (hasFailed.value) void retry()
    else isChoosingAddress.value = true
  }

  return { addressId, addressText, lacksAddress, isChoosingAddress, loadAddress, chooseAddress, tapAddress }
}
