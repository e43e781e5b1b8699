/** The contact for a home visit: the one on the ticket, or an address that the buyer chose instead. */
import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import type { UserAddress } from '@/api/addresses'
import { getCityRangeAddresses } from '@/api/lifeServices'
import type { CityOrder, ServiceTicket } from '@/api/lifeServicesOrders'
import type { Amount } from '@/api/values'
import { readRegion, addressRegionText } from '@/components/address/region'
import { hasId, useRangeAddresses } from '@/components/localShops/checkout/addressChoice'
import type { Id } from '@/core/request'
import { bus, useBus } from '@/kit/bus'

interface Contact {
  /** Region and street in one text. */
  address?: string
  userName?: string
  userPhone?: string
  distance?: Amount
}

const toContact = ({ address, info = '', consignee, phone, distance }: UserAddress): Contact => ({
  address: addressRegionText(readRegion(address)) + info,
  userName: consignee,
  userPhone: phone,
  distance,
})

export function useContact(booked: () => { order: CityOrder; ticket: ServiceTicket } | undefined) {
  const { addresses, loaded, ensureLoaded, reload } = useRangeAddresses(() => getCityRangeAddresses({ shopIds: booked()!.order.storeId }))
  watch(booked, () => void ensureLoaded(), { once: true })
  const isChoosing = ref(false)
  /** The address marked as chosen when the sheet opens. */
  const markedAddress = shallowRef<UserAddress>()

  const addressId = ref<Id>()
  const contact = computed((): Contact => {
    // The address may have been edited since, and may now be out of the shop's range.
    const address = addresses.value.Y.find(hasId(addressId.value))
    if (address) return toContact(address)
    const { order, ticket } = booked() ?? {}
    return { address: ticket?.address, userName: ticket?.userName, userPhone: ticket?.userPhone, distance: order?.qmOrderInfo?.distance }
  })

  async function markFirst() {
    await ensureLoaded()
    markedAddress.value = addresses.value.Y[0]
  }
  function open() {
    isChoosing.value = true
    return markFirst()
  }
  function close() {
    isChoosing.value = false
    markedAddress.value = undefined
  }
  function choose(address?: UserAddress) {
    if (address && addresses.value.Y.includes(address)) addressId.value = address.id
    close()
  }

  useBus('addressChoosePopupUpdateAddress', async () => {
    if (!isChoosing.value) return
    await reload()
    bus.emit('addressChoosePopupUpdateFinish')
  })

  return reactive({ contact, addresses, loaded: markRaw({ ...loaded, load: markFirst }), markedAddress, isChoosing, open, close, choose })
}
