import { loadUser } from '@/core/session'
import { globalStore } from '@/core/store'

/** Stores the new phone number as soon as the server has accepted it, even if the user can't be reloaded. */
export async function savePhone(phonenumber: string) {
  globalStore.user.setUserInfo({ ...globalStore.user.userInfo, phonenumber })
  await loadUser()
}
