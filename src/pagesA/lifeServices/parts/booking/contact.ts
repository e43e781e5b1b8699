/** Whom the staff of a shop visit, and where: as the ticket has it, or at an address that was chosen for it. */
import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import type { UserAddress } from '@/api/addresses'
import { getCityRangeAddresses } from '@/api/lifeServices'
import type { CityOrder, ServiceTicket } from '@/api/lifeServicesOrders'
import type { Amount } from '@/api/values'
import { readRegion, regionNames } from '@/components/address/region'
import { hasId, useRangeAddresses } from '@/components/localShops/checkout/addressChoice'
import type { Id } from '@/core/request'
import { bus, useBus } from '@/kit/bus'

interface Contact {
  /** In one line. */
  address?: string
  userName?: string
  userPhone?: string
  distance?: Amount
}

const toContact = ({ address, info = '', consignee, phone, distance }: UserAddress): Contact => ({
  address: regionNames(readRegion(address)) + info,
  userName: consignee,
  userPhone: phone,
  distance,
})

export function useContact(booked: () => { order: CityOrder; ticket: ServiceTicket } | undefined) {
  const { addresses, loaded, know, renew } = useRangeAddresses(() => getCityRangeAddresses({ shopIds: booked()!.order.storeId }))
  watch(booked, () => void know(), { once: true })
  const isChoosing = ref(false)
  /** Marked when the sheet opens. */
  const first = shallowRef<UserAddress>()

  const addressId = ref<Id>()
  const contact = computed((): Contact => {
    // It may have been edited since, also out of the shop's reach.
    const address = addresses.value.Y.find(hasId(addressId.value))
    if (address) return toContact(address)
    const { order, ticket } = booked() ?? {}
    return { address: ticket?.address, userName: ticket?.userName, userPhone: ticket?.userPhone, distance: order?.qmOrderInfo?.distance }
  })

  async function markFirst() {
    await know()
    first.value = addresses.value.Y[0]
  }
  function open() {
    isChoosing.value = true
    return markFirst()
  }
  function close() {
    isChoosing.value = false
    first.value = undefined
  }
  function choose(address?: UserAddress) {
    if (address && addresses.value.Y.includes(address)) addressId.value = address.id
    close()
  }

  useBus('addressChoosePopupUpdateAddress', async () => {
    if (!isChoosing.value) return
    await renew()
    bus.emit('addressChoosePopupUpdateFinish')
  })

  return reactive({ contact, addresses, loaded: markRaw({ ...loaded, load: markFirst }), first, isChoosing, open, close, choose })
}
