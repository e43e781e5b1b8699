import { computed, reactive, ref, toRaw, watch } from 'vue'
import { useBusy } from '@/core/busy'
import type { usePagedList } from '@/core/pagedList'
import { isTaken, type ApiResponse, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'

/** In what the lists differ. */
export interface ManagedKind<Row> {
  /** What the rows are counted in: "件宝贝". */
  unit: string
  /** The button that takes the chosen rows out. */
  action: string
  /** Said when nothing is chosen, and when the rows are gone. */
  missing: string
  done: string
  /** Shown above it. */
  donePicture?: string
  idOf: (row: Row) => Id
  remove: (ids: Id[]) => Promise<ApiResponse>
  /** Ends managing; "完成" when absent. */
  endText?: string
  /** The mark of a chosen row, where an area has a colour of its own. */
  tick?: string
  /** Offers "全选". */
  hasAll?: boolean
  /** Chosen rows stay chosen while another filter hides them, and go with the others. */
  keepsHidden?: boolean
}

export type ManagedList<Row> = ReturnType<typeof useManagedList<Row>>

/** A list that the person tidies up: rows are chosen, perhaps all, and taken out together. */
export function useManagedList<Row>(list: ReturnType<typeof usePagedList<Row>>, kind: ManagedKind<Row>) {
  const isManaging = ref(false)
  const switchManaging = () => {
    isManaging.value = !isManaging.value
  }
  /** The rows by their ids. Each mark hears of its own id alone, so that a long list stays quick. */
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
    // Rows may have gone meanwhile, or with a lost reply. Some servers would bring back what is named once more.
    if (list.loading.value || list.failed.value) await list.renew()
    if (list.failed.value) return
    const gone = new Map(chosen)
    if (!gone.size) return toast(kind.missing)
    if (!(await isTaken(kind.remove([...gone.keys()])))) return list.renew()
    toast(kind.done, 2000, kind.donePicture)
    for (const id of gone.keys()) chosen.delete(id)
    void list.remove(...gone.values())
  })

  return { kind, isManaging, switchManaging, chosen, isChosen, toggle, isAllChosen, toggleAll, removeChosen, isRemoving }
}
