/** The user in the housing service. Its home signs in; after a reload a page may be the first to need the user. */
import { computed } from 'vue'
import { loginHouseUser, type HouseUser } from '@/api/houseAccount'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { globalStore } from '@/core/store'

/** Gets the housing token, and the user as housing knows them. */
export async function openHouseSession(): Promise<HouseUser> {
  const { access_token, QmUser } = await needData(loginHouseUser())
  globalStore.house.setHouseToken(access_token)
  globalStore.house.setUserInfo(QmUser)
  return QmUser
}

/** The user of a page that cannot do without: `loaded` is for `LoadState`. A saved profile shows at once. */
export function useHouseUser() {
  const loaded = useLoaded(async () => globalStore.house.userInfo ?? openHouseSession())
  return { loaded, user: computed(() => globalStore.house.userInfo) }
}
