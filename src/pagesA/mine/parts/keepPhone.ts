import { loadUser } from '@/core/session'
import { globalStore } from '@/core/store'

/** The server has taken the user's new number: the app knows it from now on, whether or not the rest can be had. */
export async function keepPhone(phonenumber: string) {
  globalStore.user.setUserInfo({ ...globalStore.user.userInfo, phonenumber })
  await loadUser()
}
