import { ref } from 'vue'
import type { SearchKeyword } from '@/api/search'
import { dataOf, type ApiResponse } from '@/core/request'

/** Rows that are asked for anew from time to time. A failure keeps the present ones, a late reply is dropped. */
export function useKeywords<Args extends unknown[]>(ask: (...args: Args) => Promise<ApiResponse<SearchKeyword[]>>) {
  const rows = ref<SearchKeyword[]>([])
  let latest = 0

  async function load(...args: Args) {
    const own = ++latest
    const found = await dataOf(ask(...args), { quiet: true })
    if (found !== undefined && own === latest) rows.value = found ?? []
  }
  return [rows, load] as const
}
