/** The times at which a takeout order can be collected or delivered. */
import { computed, markRaw, watch } from 'vue'
import type { UserAddress } from '@/api/addresses'
import { listTakeoutTimeSlots } from '@/api/takeout'
import { useLoaded } from '@/core/loaded'
import { needList, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { findSlot, isImmediate, TIME_UNAVAILABLE } from '../checkout/timeDays'

interface TimeChoice {
  address?: UserAddress
  isPickup: boolean
  /** The chosen time with the name of its day. Empty for as soon as possible. */
  chosenTime: string
}

export function useCheckoutTimes(shopId: Id, checkout: TimeChoice) {
  const times = useLoaded(async () => {
    const { address, isPickup } = checkout
    if (!isPickup && !address) return []
    const position = isPickup ? {} : { longitude: address!.longitude, latitude: address!.latitude }
    return needList(listTakeoutTimeSlots({ shopId, ...position }))
  })
  const days = computed(() => times.data.value ?? [])
  const slot = computed(() => findSlot(days.value, checkout.chosenTime))

  function chooseSlot([day = 0, index = 0]: number[]) {
    const { name, data } = days.value[day]!
    checkout.chosenTime = isImmediate(data[index]) ? '' : name + data[index]
  }

  watch(days, () => {
    if (!checkout.chosenTime) return
    // The name of the day may have changed at midnight.
    if (slot.value[1] !== -1) return chooseSlot(slot.value)
    checkout.chosenTime = ''
    toast(TIME_UNAVAILABLE)
  })

  return { times: markRaw(times), days, slot, chooseSlot }
}
