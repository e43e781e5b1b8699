/**
 * The goods being edited, kept in memory and shared by the editor and its sub-pages. After a reload, the sub-page on top is built
 * before the editor, so it loads the goods, and the editor reuses them later.
 */
import { onScopeDispose } from 'vue'
import { latestOnly } from '@/core/latest'
import { useLoaded } from '@/core/loaded'
import { isSameId, needData, type Id } from '@/core/request'
import { nav } from '@/kit/nav'
import type { GoodsSide, EditedGoods } from './editorSides'

/** Number of mounted editors for each side. */
const editors = new Map<GoodsSide, number>()
/** Sides whose goods a sub-page has loaded for an editor that is not mounted yet. */
const preloadedSides = new Set<GoodsSide>()

async function needStore(side: GoodsSide) {
  const store = await side.findStore()
  if (!store) throw new Error('The store could not be loaded')
  return store
}

const startFetch = latestOnly()

async function fetchGoods(side: GoodsSide, prodId: Id | undefined) {
  const isLatest = startFetch()
  // If loading fails, the goods held before must not be saved in place of these.
  side.setGoods({})
  const found = prodId && (await needData(side.getGoods(prodId)))
  // The seller may have left these goods and opened others.
  if (found && isLatest()) side.setGoods(found)
}

/** For the editor: waits until `side.goods` holds the goods of its address, or new ones, and for `otherData`. */
export function useEditedGoods(side: GoodsSide, prodId: Id | undefined, otherData: Promise<unknown>) {
  editors.set(side, (editors.get(side) ?? 0) + 1)
  onScopeDispose(() => editors.set(side, editors.get(side)! - 1))
  return useLoaded(async () => {
    const isLoaded = preloadedSides.delete(side) && isSameId(side.goods.prodId ?? '', prodId ?? '')
    const [store] = await Promise.all([needStore(side), isLoaded || fetchGoods(side, prodId), otherData])
    return store
  })
}

/**
 * For a sub-page: makes sure that `side.goods` holds the goods of the editor below. Resolves with the store's record, and rejects
 * without one.
 */
export async function ensureGoodsLoaded(side: GoodsSide) {
  const editor = nav.pages().findLast(({ path }) => side.editorRoutes.includes(path))
  const isLoaded = !!editors.get(side) || preloadedSides.has(side)
  const [store] = await Promise.all([needStore(side), isLoaded || fetchGoods(side, editor?.query.prodId)])
  // If the user has gone back in the meantime, the editor has loaded the goods itself.
  if (!isLoaded && editor && !editors.get(side)) preloadedSides.add(side)
  return store
}

/** Adds what has been filled in on a sub-page. */
export const changeGoods = (side: Pick<GoodsSide, 'goods' | 'setGoods'>, changes: EditedGoods) =>
  side.setGoods(Object.assign(side.goods, changes))
