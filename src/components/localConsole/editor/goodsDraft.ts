import { onScopeDispose, ref, type Ref } from 'vue'
import { useLoaded } from '@/core/loaded'
import { nav } from '@/kit/nav'
import { onPageReturn, usePage } from '@/kit/page'
import type { QueryValues } from '@/kit/pages/address'
import type { PageQuery } from '@/kit/pages/types'

/**
 * Goods on their way between the pages that make them. The editor leaves them here for the page that fills in a part of
 * them, and takes them back when it is shown again. Whoever opens the editor may leave goods for it too.
 */
export interface GoodsDraft<Goods extends object> {
  /** Nothing while the editor is shown. */
  goods: Goods | null
  /** The editors' routes. */
  editors: readonly string[]
  /** What an editor begins with when nothing was left for it: the goods that its address names, or new ones. */
  load: (editor: { path: string; query: PageQuery }) => Promise<Goods>
}

/** For the editor's page. */
export function useEditedGoods<Goods extends object>(draft: GoodsDraft<Goods>) {
  const { route, query } = usePage()
  const goods = ref() as Ref<Goods | undefined>

  function takeBack(): boolean {
    if (!draft.goods) return false
    goods.value = { ...draft.goods }
    draft.goods = null
    return true
  }
  const loaded = useLoaded(async () => {
    if (!takeBack()) goods.value = await draft.load({ path: `/${route.path}`, query })
  })

  /** Whether another page has the goods. */
  let isLent = false
  onPageReturn(() => {
    isLent = false
    takeBack()
  })
  onScopeDispose(() => isLent && (draft.goods = null))

  function openPart(url: string, values?: QueryValues) {
    isLent = true
    draft.goods = { ...goods.value! }
    nav.push(url, values)
  }
  return { goods, loaded, openPart }
}

/** For a page that fills in a part. After a reload it is there before the editor, and begins in its place. */
export function useDraft<Goods extends object>(draft: GoodsDraft<Goods>) {
  const editor = nav.pages().findLast(({ path }) => draft.editors.includes(path))
  // Without an editor below nobody takes them back.
  onScopeDispose(() => nav.pages().some(({ url }) => url === editor?.url) || (draft.goods = null))
  return useLoaded(async () => {
    draft.goods ??= await draft.load(editor ?? { path: draft.editors[0]!, query: {} })
    return draft.goods
  })
}
