import { useSocketRole } from '@/components/chat/useSocketRole'
import { needStoreInfo } from '@/components/console/storeInfo'

/** The message line speaks for the store while its console is open. The tabs of the app take it back. */
export function useStoreRole() {
  useSocketRole('store')
  void needStoreInfo()
}
