import { computed, ref } from 'vue'
import { listUserAddresses } from '@/api/addresses'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf, isSameId, type Id } from '@/core/request'
import { getToken } from '@/core/tokens'
import { isDefaultAddress, readAddress, addressRegionText, defaultOrFirstAddress, type ParsedAddress } from './region'

const textOf = ({ address, info = '' }: ParsedAddress) => addressRegionText(address) + info

/**
 * The delivery address as pages show it before the checkout: the one chosen there, or else the default one. With `orFirst`, the
 * first address is used when there is no default.
 */
export function useDeliveryAddress({ orFirst = false } = {}) {
  const chosenId = ref<Id>()
  const addressId = ref<Id>('')
  const shownText = ref('')
  /** True when there is no address to show. Stays false until the address book has loaded. */
  const lacksAddress = ref(false)
  const isChoosingAddress = ref(false)

  function show(address: ParsedAddress | undefined) {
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
    show(chosen || (orFirst ? defaultOrFirstAddress(rows) : rows.find(isDefaultAddress)))
    return true
  })

  function chooseAddress(address: ParsedAddress) {
    isChoosingAddress.value = false
    chosenId.value = address.id
    show(address)
  }

  const hasFailed = computed(() => !shownText.value && state.value === 'failed')
  /** Text of the address line. The page passes taps on it to `tapAddress`. */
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
