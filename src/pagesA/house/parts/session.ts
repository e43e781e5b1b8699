/** The user's session in the housing service. Its home page signs in, but after a reload another page may need the user first. */
import { computed } from 'vue'
import { loginHouseUser, type HouseUser } from '@/api/houseAccount'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { globalStore } from '@/core/store'

/** Signs in to the housing service and stores its token and user. */
export async function openHouseSession(): Promise<HouseUser> {
  const { access_token, QmUser } = await needData(loginHouseUser())
  globalStore.house.setHouseToken(access_token)
  globalStore.house.setUserInfo(QmUser)
  return QmUser
}

/** For pages that need the user; pass `loaded` to `LoadState`. Changes to the profile show as soon as they are saved. */
export function useHouseUser() {
  const loaded = useLoaded(async () => globalStore.house.userInfo ?? openHouseSession())
  return { loaded, user: computed(() => globalStore.house.userInfo) }
}
