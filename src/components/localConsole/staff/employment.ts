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

export const OPEN = 1
export const ACCEPTED = 2
const REFUSED = 5

/** After a refusal the next shop's turn comes once the person has read that it worked. */
const READ_MS = 1000

/** Resolves with whether the person is employed in the end; undefined when that cannot be told. */
async function offerOneByOne(quiet: boolean): Promise<boolean | undefined> {
  for (;;) {
    const answer = await dataOf(listStaffInvitations(), { quiet })
    if (answer === undefined) return undefined
    const invitations = answer ?? []
    if (invitations.some(({ status }) => Number(status) === ACCEPTED)) return true
    const invitation = invitations.find(({ status }) => Number(status) === OPEN)
    if (!invitation) return false
    const choice = await openOverlay<number>(InvitationPopup, { invitation }, 0)
    if (choice !== REFUSED) return choice === ACCEPTED
    await pause(READ_MS)
  }
}

let offer: Promise<boolean | undefined> | undefined

/** Puts the open invitations of shops before the person, unless one was accepted already. */
export const offerInvitations = ({ quiet = false } = {}) => (offer ??= offerOneByOne(quiet).finally(() => (offer = undefined)))

/** The employee whose console is open. */
export const signedInStaff = () => globalStore.lifeServicesStaff.lifeServicesStaffUserInfo as Person | null

/** The staff's console works with a token of its own, which it gets for the user's. */
export async function signInStaff(): Promise<boolean> {
  const login = await dataOf(loginLifeServicesStaff({ token: getToken() }))
  if (!login?.access_token) return false
  saveLifeServicesStaffToken(login.access_token)
  globalStore.lifeServicesStaff.setLifeServicesStaffUserInfo(login.userIndex satisfies Person)
  return true
}

export async function enterStaffConsole() {
  if ((await offerInvitations()) && (await signInStaff())) nav.push('/pagesA/lifeServicesStaff/index')
}
