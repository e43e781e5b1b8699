import { shallowRef } from 'vue'
import type { Option } from '@/components/popup/OptionSheet.vue'
import { dataOf, type ApiResponse } from '@/core/request'

/** Options of a form row. They include the current value of a saved car, even if it is not in the list. */
export const toOptions = (names: readonly string[], current = ''): Option<string>[] =>
  [...new Set([...names, current])].filter(Boolean).map((name) => ({ value: name, text: name }))

/** Names from the server. Until they have loaded, or if that fails, the usual ones. */
export function useOptionNames<Row>(request: () => Promise<ApiResponse<Row[]>>, nameOf: (row: Row) => string, defaults: readonly string[]) {
  const names = shallowRef(defaults)
  void dataOf(request()).then((rows) => rows?.length && (names.value = rows.map(nameOf)))
  return names
}
