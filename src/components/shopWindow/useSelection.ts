import { ref } from 'vue'
import { delShowcaseProducts, listMyShowcaseProducts, listSelectableProducts, type ShowcaseFilter } from '@/api/showcase'
import { useManagedList } from '@/components/list/managed/useManagedList'
import { useSearchKeywords } from '@/components/search/useSearchKeywords'
import { latestOnly } from '@/core/latest'
import { usePagedList, type ListPage } from '@/core/pagedList'
import { isOk, needReply } from '@/core/request'
import { needMyId } from '@/core/session'
import { bus } from '@/kit/bus'
import { readLiveDraft, removeFromLiveDraft } from './liveDraft'
import type { ShopWindow } from './useShopWindow'
import { goodsIdOf, type WindowRecord } from './windowGoods'

/** Loads the goods in a window, or those that match a search, and removes selected ones. */
export function useSelection({ kind, liveId, isDraft: isDraftWindow }: ShopWindow, isSearch: boolean) {
  const isDraft = isDraftWindow && !isSearch
  const keywords = isSearch ? useSearchKeywords(kind.searchTarget, () => void list.restart()) : ref('')

  async function loadDraft(page: number) {
    const ids = readLiveDraft().map(({ prodId }) => prodId)
    // A single request loads all of them.
    if (!ids.length || page > 1) return { rows: [], total: ids.length && total.value }
    const { data } = await needReply(listSelectableProducts({ prodId: JSON.stringify(ids), isShowcase: 1 }, 1, ids.length))
    return { rows: data?.data ?? [], total: data?.total ?? 0 }
  }

  async function loadWindow(page: number, size: number) {
    const filter: ShowcaseFilter = { prodName: keywords.value, priceSort: '', soldNumSort: '' }
    const ofLive = kind.isLive && ({ isShowcase: '1', liveId, userId: await needMyId() } as const)
    return listMyShowcaseProducts({ ...filter, ...ofLive }, page, size)
  }

  const total = ref(0)
  const startRequest = latestOnly()
  async function load(page: number, size: number): Promise<ListPage<WindowRecord>> {
    const isLatest = startRequest()
    const found = await (isDraft ? loadDraft(page) : loadWindow(page, size))
    if (isLatest()) total.value = Number(found.total) || 0
    return found
  }
  const list = usePagedList(load, { size: kind.isLive || isSearch ? 16 : 50, id: ({ id }) => id })

  const managed = useManagedList(list, {
    get unit() {
      return list.rows.value.length ? `/${list.rows.value.length}` : ''
    },
    action: `移出${isSearch ? '橱窗' : kind.name}`,
    missingText: '请选择商品',
    doneText: '移除成功',
    donePicture: kind.addedToast[1],
    canSelectAll: true,
    idOf: ({ id }) => id,
    async remove(ids) {
      const prodIds = [...managed.chosen.values()].map(goodsIdOf)
      if (isDraft) {
        removeFromLiveDraft(prodIds)
        // Another browser tab may have changed the draft, too.
        await list.reloadPages()
        total.value = readLiveDraft().length
        bus.emit('delShopcase', [])
        return { data: null }
      }
      const reply = await delShowcaseProducts({ id: ids.map(Number) })
      if (isOk(reply)) {
        total.value -= ids.length
        bus.emit('delShopcase', prodIds)
      }
      return reply
    },
  })
  managed.isManaging.value = true

  return { list, total, managed }
}
