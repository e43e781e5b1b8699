import { getMyBusinessInfo } from '@/api/shops'
import { useSocketRole } from '@/components/chat/useSocketRole'
import { isOk } from '@/core/request'
import { globalStore } from '@/core/store'

/** The message line speaks for the store while its console is open. The tabs of the app take it back. */
export function useStoreRole() {
  useSocketRole('store')
  if (!globalStore.shop.storeInfo.id) void loadStore()
}

/** The console's first page has usually left it. */
async function loadStore() {
  const reply = await getMyBusinessInfo().catch(() => null)
  if (isOk(reply) && reply?.data) globalStore.shop.setStoreInfo(reply.data)
}
