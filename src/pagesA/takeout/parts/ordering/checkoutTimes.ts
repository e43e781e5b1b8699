/** When the goods of a takeout shop can be fetched or brought. */
import { computed, shallowRef } from 'vue'
import type { UserAddress } from '@/api/addresses'
import { listTakeoutTimeSlots, type TakeoutTimeDay } from '@/api/takeout'
import { dataOf, type Id } from '@/core/request'
import { isAtOnce } from '../checkout/timeDays'

interface TimeChoice {
  address?: UserAddress
  isCollected: boolean
  /** Day and slot of the chosen time, as indexes; empty for at once. */
  slot: number[]
}

export function useCheckoutTimes(shopId: Id, checkout: TimeChoice) {
  const pickupSlots = shallowRef<TakeoutTimeDay[]>([])
  const deliverySlots = shallowRef<TakeoutTimeDay[]>([])
  const slots = computed(() => (checkout.isCollected ? pickupSlots.value : deliverySlots.value))
  const textOf = ([day, slot]: number[]) => slots.value[day ?? -1]?.data[slot ?? -1]
  const chosenTime = computed(() => {
    const text = textOf(checkout.slot)
    return text === undefined ? '' : slots.value[checkout.slot[0]!]!.name + text
  })

  async function loadPickupSlots() {
    pickupSlots.value = (await dataOf(listTakeoutTimeSlots({ shopId }))) ?? pickupSlots.value
  }
  void loadPickupSlots()

  async function loadDeliverySlots() {
    const { address } = checkout
    if (!address) return
    const answer = await dataOf(listTakeoutTimeSlots({ shopId, longitude: address.longitude, latitude: address.latitude }))
    if (answer && checkout.address === address) deliverySlots.value = answer
  }

  const chooseSlot = (slot: number[]) => (checkout.slot = isAtOnce(textOf(slot)) ? [] : slot)

  return { slots, chosenTime, loadDeliverySlots, chooseSlot }
}
