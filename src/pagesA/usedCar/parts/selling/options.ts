import { shallowRef } from 'vue'
import type { Option } from '@/components/popup/OptionSheet.vue'
import { dataOf, type ApiResponse } from '@/core/request'

/** The choices of a row. What a stored car holds is one of them, whatever the list says. */
export const toOptions = (names: readonly string[], present = ''): Option<string>[] =>
  [...new Set([...names, present])].filter(Boolean).map((name) => ({ value: name, text: name }))

/** Names that the platform lists; until they are there, or when they don't come, the usual ones. */
export function useNames<Row>(ask: () => Promise<ApiResponse<Row[]>>, nameOf: (row: Row) => string, usual: readonly string[]) {
  const names = shallowRef(usual)
  void dataOf(ask()).then((rows) => rows?.length && (names.value = rows.map(nameOf)))
  return names
}
