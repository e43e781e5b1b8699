import { ref } from 'vue'
import type { SearchKeyword } from '@/api/search'
import { latestOnly } from '@/core/latest'
import { dataOf, type ApiResponse } from '@/core/request'
import { useRetry } from '@/kit/page'

/** Keywords that are loaded again from time to time. If that fails, the current ones stay. Outdated replies are dropped. */
export function useKeywords<Args extends unknown[]>(request: (...args: Args) => Promise<ApiResponse<SearchKeyword[]>>) {
  const rows = ref<SearchKeyword[]>([])
  const startRequest = latestOnly()
  let failed: Args | undefined

  async function load(...args: Args) {
    const isLatest = startRequest()
    failed = undefined
    const found = await dataOf(request(...args), { quiet: true })
    if (!isLatest()) return
    if (found === undefined) failed = args
    else rows.value = found ?? []
  }
  useRetry(() => failed && load(...failed))
  return [rows, load] as const
}
