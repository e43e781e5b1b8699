import { computed, ref } from 'vue'
import { useLoaded } from '@/core/loaded'
import type { usePagedList } from '@/core/pagedList'
import type { Id } from '@/core/request'

export interface PaneCategory {
  id: Id
  name: string
}

/** Goods by category, starting with the first one. */
export function useCategoryPanes<Row>(
  loadCategories: () => Promise<PaneCategory[]>,
  createList: (categoryId: () => Id) => ReturnType<typeof usePagedList<Row>>,
) {
  const chosen = ref(0)
  const loaded = useLoaded(loadCategories)
  const categories = computed(() => loaded.data.value ?? [])
  const list = createList(() => categories.value[chosen.value]!.id)

  function choose(index: number) {
    chosen.value = index
    void list.restart()
  }
  return { loaded, categories, chosen, list, choose }
}
