import { ref } from 'vue'
import type { SearchKeyword } from '@/api/search'
import { latestOnly } from '@/core/latest'
import { dataOf, type ApiResponse } from '@/core/request'
import { useRetry } from '@/kit/page'

/** Rows that are asked for anew from time to time. A failure keeps the present ones, a late reply is dropped. */
export function useKeywords<Args extends unknown[]>(ask: (...args: Args) => Promise<ApiResponse<SearchKeyword[]>>) {
  const rows = ref<SearchKeyword[]>([])
  const begin = latestOnly()
  let failed: Args | undefined

  async function load(...args: Args) {
    const isLatest = begin()
    failed = undefined
    const found = await dataOf(ask(...args), { quiet: true })
    if (!isLatest()) return
    if (found === undefined) failed = args
    else rows.value = found ?? []
  }
  useRetry(() => failed && load(...failed))
  return [rows, load] as const
}
