/** How somebody becomes an employee of a life-services shop, and signs in as one. */
import { listStaffInvitations, loginLifeServicesStaff } from '@/api/lifeStaff'
import type { Person } from '@/api/lifeStoreOrders'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'
import { pause } from '@/core/timing'
import { getToken, saveLifeServicesStaffToken } from '@/core/tokens'
import { openOverlay } from '@/kit/feedback/overlays'
import { nav } from '@/kit/nav'
import InvitationPopup from './InvitationPopup.vue'

export const INVITATION_OPEN = 1
export const INVITATION_ACCEPTED = 2
const INVITATION_REFUSED = 5

/** After a refusal, the next invitation waits until the user has read the confirmation. */
const READ_MS = 1000

/** Resolves with whether the user has accepted an invitation. Undefined if that is unknown. */
async function offerOneByOne(quiet: boolean): Promise<boolean | undefined> {
  for (;;) {
    const answer = await dataOf(listStaffInvitations(), { quiet })
    if (answer === undefined) return undefined
    const invitations = answer ?? []
    if (invitations.some(({ status }) => Number(status) === INVITATION_ACCEPTED)) return true
    const invitation = invitations.find(({ status }) => Number(status) === INVITATION_OPEN)
    if (!invitation) return false
    const choice = await openOverlay<number>(InvitationPopup, { invitation }, 0)
    if (choice !== INVITATION_REFUSED) return choice === INVITATION_ACCEPTED
    await pause(READ_MS)
  }
}

let offer: Promise<boolean | undefined> | undefined

/** Shows the open invitations one after another, unless the user has already accepted one. */
export const offerInvitations = ({ quiet = false } = {}) => (offer ??= offerOneByOne(quiet).finally(() => (offer = undefined)))

/** The employee whose console is open. */
export const currentEmployee = () => globalStore.lifeServicesStaff.lifeServicesStaffUserInfo as Person | null

/** The staff console uses its own token, which the server issues for the user's token. */
export async function signInStaff(): Promise<boolean> {
  const login = await dataOf(loginLifeServicesStaff({ token: getToken() }))
  if (!login?.access_token) return false
  saveLifeServicesStaffToken(login.access_token)
  globalStore.lifeServicesStaff.setLifeServicesStaffUserInfo(login.userIndex satisfies Person)
  return true
}

export async function enterStaffConsole() {
  const isStillHere = nav.rememberPage()
  if ((await offerInvitations()) && (await signInStaff()) && isStillHere()) nav.push('/pagesA/lifeServicesStaff/index')
}
