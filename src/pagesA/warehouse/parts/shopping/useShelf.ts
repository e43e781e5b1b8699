import { computed, ref } from 'vue'
import { useLoaded } from '@/core/loaded'
import type { usePagedList } from '@/core/pagedList'
import type { Id } from '@/core/request'

export interface ShelfCategory {
  id: Id
  name: string
}

/** Goods by category. The first category is chosen as soon as it is known, and loads its goods. */
export function useShelf<Row>(
  askCategories: () => Promise<ShelfCategory[]>,
  createList: (categoryId: () => Id) => ReturnType<typeof usePagedList<Row>>,
) {
  const chosen = ref(0)
  const loaded = useLoaded(askCategories)
  const categories = computed(() => loaded.data.value ?? [])
  const list = createList(() => categories.value[chosen.value]!.id)

  function choose(index: number) {
    chosen.value = index
    void list.restart()
  }
  return { loaded, categories, chosen, list, choose }
}
