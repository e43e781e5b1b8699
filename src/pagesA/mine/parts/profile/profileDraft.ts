/**
 * The draft of the profile while it is being edited. The page of each field opens the editor again with the new value, so there
 * may be several editors on top of each other. They share one draft in the store.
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

const pickFields = (record: Record<string, unknown>) =>
  Object.fromEntries(fields.filter((field) => field in record).map((field) => [field, record[field]])) as Partial<ProfileDraft>

export const draftStore = {
  get profile() {
    return globalStore.editorParams as Partial<ProfileDraft> | null | undefined
  },
  set profile(draft) {
    globalStore.editorParams = draft
  },
}

/** The profile on the server, to detect changes. */
let savedProfile = ''
export const isProfileChanged = () => !!draftStore.profile && JSON.stringify(draftStore.profile) !== savedProfile

/** The shared draft, for an editor page. `applyQuery` adds the values from the page's query to it. */
export function useProfileDraft() {
  const { query } = usePage()

  async function updateDraft(changes: Partial<ProfileDraft>) {
    if (!draftStore.profile) {
      const user = await dataOf(getUserInfo())
      if (!user) return false
      // Another call may have loaded it in the meantime.
      if (!draftStore.profile) {
        draftStore.profile = Object.fromEntries(fields.map((field) => [field, user[field]]))
        savedProfile = JSON.stringify(draftStore.profile)
      }
    }
    draftStore.profile = { ...draftStore.profile, ...changes }
    return true
  }

  onPageUnload(() => {
    if (!nav.pages().some(({ path }) => path === EDITOR)) draftStore.profile = null
  })

  return { updateDraft, applyQuery: () => updateDraft(pickFields(query)) }
}

/** How many pages to close to get back to the profile. Without a profile below, everything from the first editor on is closed. */
export function countPagesToProfile(paths: readonly string[]): number {
  const profile = paths.lastIndexOf(PROFILE)
  return profile >= 0 ? paths.length - 1 - profile : paths.length - paths.indexOf(EDITOR)
}

export const leaveEditors = () => nav.back(countPagesToProfile(nav.pages().map(({ path }) => path)))
