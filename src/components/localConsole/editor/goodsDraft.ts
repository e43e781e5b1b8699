import { onScopeDispose, ref, type Ref } from 'vue'
import { useLoaded } from '@/core/loaded'
import { nav } from '@/kit/nav'
import { onPageReturn, usePage } from '@/kit/page'
import type { QueryValues } from '@/kit/pages/address'
import type { PageQuery } from '@/kit/pages/types'

/**
 * Goods that are passed between the pages that edit them. The editor leaves them here for the page that edits one part, and takes
 * them back when it is shown again. Other pages can also leave goods here before they open the editor.
 */
export interface GoodsDraft<Goods extends object> {
  /** Null while the editor is on screen. */
  goods: Goods | null
  /** The routes of the editor pages. */
  editors: readonly string[]
  /** Loads what the editor starts with if no goods were left for it: those named in its address, or new ones. */
  load: (editor: { path: string; query: PageQuery }) => Promise<Goods>
}

/** For the editor page. */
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

/**
 * For a page that edits one part of the goods. After a browser reload it opens before the editor does, and then loads the goods
 * itself.
 */
export function useDraft<Goods extends object>(draft: GoodsDraft<Goods>) {
  const editor = nav.pages().findLast(({ path }) => draft.editors.includes(path))
  let isClosed = false
  onScopeDispose(() => {
    isClosed = true
    // If there is no editor below this page, nobody takes the goods back.
    if (!nav.pages().some(({ url }) => url === editor?.url)) draft.goods = null
  })
  return useLoaded(async () => {
    if (draft.goods) return draft.goods
    const goods = await draft.load(editor ?? { path: draft.editors[0]!, query: {} })
    // If the user has gone back in the meantime, the next editor to open would take these goods for its own.
    if (!isClosed) draft.goods = goods
    return draft.goods ?? goods
  })
}
