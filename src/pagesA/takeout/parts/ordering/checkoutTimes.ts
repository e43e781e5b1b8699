/** When the goods of a takeout shop can be fetched or brought. */
import { computed, markRaw, watch } from 'vue'
import type { UserAddress } from '@/api/addresses'
import { listTakeoutTimeSlots } from '@/api/takeout'
import { useLoaded } from '@/core/loaded'
import { needList, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { findSlot, isAtOnce, TIME_GONE } from '../checkout/timeDays'

interface TimeChoice {
  address?: UserAddress
  isCollected: boolean
  /** The chosen time with the name of its day; empty for at once. */
  chosenTime: string
}

export function useCheckoutTimes(shopId: Id, checkout: TimeChoice) {
  const times = useLoaded(async () => {
    const { address, isCollected } = checkout
    if (!isCollected && !address) return []
    const place = isCollected ? {} : { longitude: address!.longitude, latitude: address!.latitude }
    return needList(listTakeoutTimeSlots({ shopId, ...place }))
  })
  const days = computed(() => times.data.value ?? [])
  const slot = computed(() => findSlot(days.value, checkout.chosenTime))

  function chooseSlot([day = 0, place = 0]: number[]) {
    const { name, data } = days.value[day]!
    checkout.chosenTime = isAtOnce(data[place]) ? '' : name + data[place]
  }

  watch(days, () => {
    if (!checkout.chosenTime) return
    // Its day may have another name by now.
    if (slot.value[1] !== -1) return chooseSlot(slot.value)
    checkout.chosenTime = ''
    toast(TIME_GONE)
  })

  return { times: markRaw(times), days, slot, chooseSlot }
}
