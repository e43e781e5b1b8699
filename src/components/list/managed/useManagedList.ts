import { computed, reactive, ref, toRaw, watch } from 'vue'
import { useBusy } from '@/core/busy'
import type { usePagedList } from '@/core/pagedList'
import { succeeds, type ApiResponse, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'

/** The options that differ between the lists. */
export interface ManagedKind<Row> {
  /** Unit in which the rows are counted, such as "件宝贝". */
  unit: string
  /** Text of the button that removes the selected rows. */
  action: string
  /** Toasts: `missingText` when nothing is selected, `doneText` after the rows have been removed. */
  missingText: string
  doneText: string
  /** Picture above `doneText`. */
  donePicture?: string
  idOf: (row: Row) => Id
  remove: (ids: Id[]) => Promise<ApiResponse>
  /** Text of the button that ends managing; "完成" by default. */
  endText?: string
  /** Icon of a selected row, for areas with a colour of their own. */
  checkedIcon?: string
  /** Shows "全选". */
  canSelectAll?: boolean
  /** Selected rows stay selected while a filter hides them, and are removed with the others. */
  keepsHidden?: boolean
}

export type ManagedList<Row> = ReturnType<typeof useManagedList<Row>>

/** A list in which users select rows, one by one or all at once, and remove them together. */
export function useManagedList<Row>(list: ReturnType<typeof usePagedList<Row>>, kind: ManagedKind<Row>) {
  const isManaging = ref(false)
  const toggleManaging = () => {
    isManaging.value = !isManaging.value
  }
  /** The selected rows by id. Each checkbox only depends on its own id, which keeps long lists fast. */
  const chosen = reactive(new Map<Id, Row>()) as Map<Id, Row>
  const isChosen = (row: Row) => chosen.has(kind.idOf(row))

  function toggle(row: Row) {
    if (!chosen.delete(kind.idOf(row))) chosen.set(kind.idOf(row), toRaw(row))
  }

  const isAllChosen = computed(() => list.rows.value.length > 0 && list.rows.value.every(isChosen))
  function toggleAll() {
    const rows = isAllChosen.value ? [] : list.rows.value
    chosen.clear()
    for (const row of rows) chosen.set(kind.idOf(row), toRaw(row))
  }

  if (!kind.keepsHidden)
    watch(
      list.rows,
      (rows) => {
        const shown = new Set(rows.map(kind.idOf))
        for (const id of [...chosen.keys()]) if (!shown.has(id)) chosen.delete(id)
      },
      { flush: 'sync' },
    )

  const [removeChosen, isRemoving] = useBusy(async () => {
    // Rows may already be gone, for example after a lost reply, and some servers restore a row that is removed twice. So a list
    // that may be outdated is reloaded first.
    if (list.loading.value || list.failed.value) await list.reloadPages()
    if (list.failed.value) return
    const toRemove = new Map(chosen)
    if (!toRemove.size) return toast(kind.missingText)
    if (!(await succeeds(kind.remove([...toRemove.keys()])))) return list.reloadPages()
    toast(kind.doneText, 2000, kind.donePicture)
    for (const id of toRemove.keys()) chosen.delete(id)
    void list.remove(...toRemove.values())
  })

  return { kind, isManaging, toggleManaging, chosen, isChosen, toggle, isAllChosen, toggleAll, removeChosen, isRemoving }
}
