import { ref } from 'vue'
import type { SearchKeyword } from '@/api/search'
import type { ApiResponse } from '@/core/request'

/** Rows that are asked for anew from time to time. A failure keeps the present ones, a late reply is dropped. */
export function useKeywords<Args extends unknown[]>(ask: (...args: Args) => Promise<ApiResponse<SearchKeyword[]>>) {
  const rows = ref<SearchKeyword[]>([])
  let latest = 0

  async function load(...args: Args) {
    const own = ++latest
    const reply = await ask(...args).catch(() => null) // The request has shown why.
    if (reply && own === latest) rows.value = reply.data ?? []
  }
  return [rows, load] as const
}
