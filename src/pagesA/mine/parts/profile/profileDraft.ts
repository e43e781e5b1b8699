/**
 * The profile while it is edited. Each field's page opens the editor anew with its value, so several editors can lie on
 * each other; they share one draft in the store.
 */
import { getUserInfo, type UserProfile } from '@/api/user'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { onPageUnload, usePage } from '@/kit/page'

export const EDITOR = '/pagesA/mine/editorPage/myEditor'
const PROFILE = '/pagesA/mine/myInformation'

const fields = [
  'userName', 'nickName', 'sex', 'avatar', 'remark', 'address', 'birthday', 'introduce', 'background', 'constellation', 'inviterId',
] as const satisfies (keyof UserProfile)[] // prettier-ignore

export type ProfileDraft = Record<(typeof fields)[number], string | number | null | undefined>

const pick = (record: Record<string, unknown>) =>
  Object.fromEntries(fields.filter((field) => field in record).map((field) => [field, record[field]])) as Partial<ProfileDraft>

export const edited = {
  get profile() {
    return globalStore.editorParams as Partial<ProfileDraft> | null | undefined
  },
  set profile(draft) {
    globalStore.editorParams = draft
  },
}

/** The profile as the server has it. */
let stored = ''
export const isProfileChanged = () => !!edited.profile && JSON.stringify(edited.profile) !== stored

/** The draft of an editor page: what its address hands back is laid over it. */
export function useProfileDraft() {
  const { query } = usePage()

  async function lay(changes: Partial<ProfileDraft>) {
    if (!edited.profile) {
      const user = await dataOf(getUserInfo())
      if (!user) return false
      // An earlier call may have been faster.
      if (!edited.profile) {
        edited.profile = Object.fromEntries(fields.map((field) => [field, user[field]]))
        stored = JSON.stringify(edited.profile)
      }
    }
    edited.profile = { ...edited.profile, ...changes }
    return true
  }

  onPageUnload(() => {
    if (!nav.pages().some(({ path }) => path === EDITOR)) edited.profile = null
  })

  return { lay, start: () => lay(pick(query)) }
}

/** How many pages lie between the top and the nearest profile; without one, all editors and what lies on them go. */
export function countPagesToProfile(paths: readonly string[]): number {
  const profile = paths.lastIndexOf(PROFILE)
  return profile >= 0 ? paths.length - 1 - profile : paths.length - paths.indexOf(EDITOR)
}

export const leaveEditors = () => nav.back(countPagesToProfile(nav.pages().map(({ path }) => path)))
