import { computed, ref } from 'vue'
import { listStaffInvitations } from '@/api/lifeStaff'
import { ACCEPTED, enterStaffConsole, OPEN } from '@/components/localConsole/staff/employment'
import type { Entry } from '@/components/page/EntryCard.vue'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf } from '@/core/request'

/** The way into the console of a life-services shop's staff: for whoever works there, or is invited to. */
export function useStaffDoor() {
  const states = ref<number[]>()

  const invited = useRetriedLoad(async () => {
    const invitations = await dataOf(listStaffInvitations(), { quiet: true })
    if (invitations !== undefined) states.value = (invitations ?? []).map(({ status }) => Number(status))
    return invitations !== undefined
  })
  /** For `TryAgain`: nothing is said while the earlier answer stands there. */
  const state = computed(() => (states.value ? 'shown' : invited.state.value))

  const staffDoor = computed<Entry[]>(() => {
    const isEmployed = !!states.value?.includes(ACCEPTED)
    const count = isEmployed ? 0 : (states.value ?? []).filter((status) => status === OPEN).length
    if (!isEmployed && !count) return []
    const enter = async () => {
      await enterStaffConsole()
      void invited.load()
    }
    return [{ label: '员工接单', picture: '/static/icon/newMine_17.png', count, to: enter }]
  })
  return { staffDoor, invited: { ...invited, state } }
}
