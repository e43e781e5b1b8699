import { ref } from 'vue'
import { listUserAddresses } from '@/api/addresses'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf, isSameId, type Id } from '@/core/request'
import { getToken } from '@/core/tokens'
import { isDefaultAddress, readAddress, regionNames, usualAddress, type ReadAddress } from './region'

const textOf = ({ address, info }: ReadAddress) => regionNames(address) + info

/**
 * Where goods would go, as pages before the checkout show it: the address chosen there, or else the default one.
 * `orFirst` takes the first address where none is the default.
 */
export function useDeliveryAddress({ orFirst = false } = {}) {
  const chosenId = ref<Id>()
  const addressId = ref<Id>('')
  const addressText = ref('')
  /** There is none to go to. Nobody can say so before the address book has come. */
  const lacksAddress = ref(false)
  /** The address book has come or failed: without a text, the page asks for an address. */
  const isLookedUp = ref(false)

  function show(address: ReadAddress | undefined) {
    addressId.value = address?.id ?? ''
    addressText.value = address ? textOf(address) : ''
    lacksAddress.value = !address
    isLookedUp.value = true
  }

  const { load: loadAddress } = useRetriedLoad(async () => {
    const addresses = getToken() ? await dataOf(listUserAddresses()) : null
    isLookedUp.value = true
    if (addresses === undefined) return false
    const rows = (addresses ?? []).map(readAddress)
    const chosen = chosenId.value && rows.find(({ id }) => isSameId(id, chosenId.value))
    show(chosen || (orFirst ? usualAddress(rows) : rows.find(isDefaultAddress)))
    return true
  })

  function chooseAddress(address: ReadAddress) {
    chosenId.value = address.id
    show(address)
  }

  return { addressId, addressText, lacksAddress, isLookedUp, loadAddress, chooseAddress }
}
