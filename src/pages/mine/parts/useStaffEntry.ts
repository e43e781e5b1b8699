import { computed, ref } from 'vue'
import { listStaffInvitations } from '@/api/lifeStaff'
import { INVITATION_ACCEPTED, enterStaffConsole, INVITATION_OPEN } from '@/components/localConsole/staff/employment'
import type { Entry } from '@/components/page/EntryCard.vue'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf } from '@/core/request'

/** The entry to the staff console of a life-services shop, for users who work there or are invited to. */
export function useStaffEntry() {
  const states = ref<number[]>()

  const invitationsLoad = useRetriedLoad(async () => {
    const invitations = await dataOf(listStaffInvitations(), { quiet: true })
    if (invitations !== undefined) states.value = (invitations ?? []).map(({ status }) => Number(status))
    return invitations !== undefined
  })
  /** For `TryAgain`: no error is shown while there is an earlier reply. */
  const state = computed(() => (states.value ? 'shown' : invitationsLoad.state.value))

  const staffEntries = computed<Entry[]>(() => {
    const isEmployed = !!states.value?.includes(INVITATION_ACCEPTED)
    const count = isEmployed ? 0 : (states.value ?? []).filter((status) => status === INVITATION_OPEN).length
    if (!isEmployed && !count) return []
    const enter = async () => {
      await enterStaffConsole()
      void invitationsLoad.load()
    }
    return [{ label: '员工接单', picture: '/static/icon/newMine_17.png', count, to: enter }]
  })
  return { staffEntries, invitationsLoad: { ...invitationsLoad, state } }
}
