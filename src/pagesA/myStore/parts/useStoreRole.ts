import { getMyBusinessInfo } from '@/api/shops'
import { closeSocket, getSocketRole, setSocketRole } from '@/app/core/messageSocket'
import { isOk } from '@/app/core/request'
import { globalStore } from '@/app/core/store'
import { onPageShow } from '@/kit/page'

/** The message line speaks for the store while its console is open. The tabs of the app take it back. */
export function useStoreRole() {
  onPageShow(() => {
    if (getSocketRole() === 'store') return
    setSocketRole('store')
    closeSocket()
  })
  if (!globalStore.shop.storeInfo.id) void loadStore()
}

/** The console's first page has usually left it. */
async function loadStore() {
  const reply = await getMyBusinessInfo().catch(() => null)
  if (isOk(reply) && reply?.data) globalStore.shop.setStoreInfo(reply.data)
}
