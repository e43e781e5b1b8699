/**
 * The goods in hand. They live in memory, where the editor leaves them for its sub-pages. After a reload the page on top
 * is there before the editor: it fetches the goods anew, and the editor goes on with them when its turn comes.
 */
import { onScopeDispose } from 'vue'
import { useLoaded } from '@/core/loaded'
import { isSameId, needData, type Id } from '@/core/request'
import { nav } from '@/kit/nav'
import type { GoodsSide, WorkingGoods } from './editorSides'

/** How many editors of a side are alive. */
const editors = new Map<GoodsSide, number>()
/** Sides whose goods a sub-page has fetched for an editor that is not built yet. */
const fetchedAhead = new Set<GoodsSide>()

async function needStore(side: GoodsSide) {
  const store = await side.needStore()
  if (!store) throw new Error('The store is not known')
  return store
}

async function fetchGoods(side: GoodsSide, prodId: Id | undefined) {
  // Whatever was held before must not be saved in the place of goods that did not load.
  side.setGoods({})
  if (prodId) side.setGoods(await needData(side.getGoods(prodId)))
}

/** For the editor: waits until `side.goods` are those of its address, or new ones, and for what else the form begins with. */
export function useEditedGoods(side: GoodsSide, prodId: Id | undefined, more: Promise<unknown>) {
  editors.set(side, (editors.get(side) ?? 0) + 1)
  onScopeDispose(() => editors.set(side, editors.get(side)! - 1))
  return useLoaded(async () => {
    const isThere = fetchedAhead.delete(side) && isSameId(side.goods.prodId ?? '', prodId ?? '')
    const [store] = await Promise.all([needStore(side), isThere || fetchGoods(side, prodId), more])
    return store
  })
}

/** For a sub-page: `side.goods` are those of the editor below. Resolves with the store's record, rejects without. */
export async function holdGoods(side: GoodsSide) {
  const editor = nav.pages().findLast(({ path }) => side.editors.includes(path))
  const isThere = !!editors.get(side) || fetchedAhead.has(side)
  const [store] = await Promise.all([needStore(side), isThere || fetchGoods(side, editor?.query.prodId)])
  if (!isThere && editor) fetchedAhead.add(side)
  return store
}

/** What a sub-page has filled in. */
export const changeGoods = (side: Pick<GoodsSide, 'goods' | 'setGoods'>, changes: WorkingGoods) =>
  side.setGoods(Object.assign(side.goods, changes))
