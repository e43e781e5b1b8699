import { ref } from 'vue'
import { delShowcaseProducts, listMyShowcaseProducts, listSelectableProducts, type ShowcaseFilter } from '@/api/showcase'
import { useManagedList } from '@/components/list/managed/useManagedList'
import { useSearchedWords } from '@/components/search/useSearchedWords'
import { latestOnly } from '@/core/latest'
import { usePagedList, type ListPage } from '@/core/pagedList'
import { isOk, needReply } from '@/core/request'
import { needMyId } from '@/core/session'
import { bus } from '@/kit/bus'
import { readLiveDraft, removeFromLiveDraft } from './liveDraft'
import type { ShopWindow } from './useShopWindow'
import { goodsIdOf, type WindowRecord } from './windowGoods'

/** What stands in a window, all of it or what a search has found, and how it is taken out. */
export function useSelection({ kind, liveId, isDraft: hasNoLive }: ShopWindow, isSearch: boolean) {
  const isDraft = hasNoLive && !isSearch
  const words = isSearch ? useSearchedWords(kind.searchTarget, () => void list.restart()) : ref('')

  async function loadDraft(page: number) {
    const ids = readLiveDraft().map(({ prodId }) => prodId)
    // One request brings them all.
    if (!ids.length || page > 1) return { rows: [], total: ids.length && total.value }
    const { data } = await needReply(listSelectableProducts({ prodId: JSON.stringify(ids), isShowcase: 1 }, 1, ids.length))
    return { rows: data?.data ?? [], total: data?.total ?? 0 }
  }

  async function loadWindow(page: number, size: number) {
    const filter: ShowcaseFilter = { prodName: words.value, priceSort: '', soldNumSort: '' }
    const ofLive = kind.isLive && ({ isShowcase: '1', liveId, userId: await needMyId() } as const)
    return listMyShowcaseProducts({ ...filter, ...ofLive }, page, size)
  }

  const total = ref(0)
  const begin = latestOnly()
  async function load(page: number, size: number): Promise<ListPage<WindowRecord>> {
    const isLatest = begin()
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
    missing: '请选择商品',
    done: '移除成功',
    donePicture: kind.added[1],
    hasAll: true,
    idOf: ({ id }) => id,
    async remove(ids) {
      const prodIds = [...managed.chosen.values()].map(goodsIdOf)
      if (isDraft) {
        removeFromLiveDraft(prodIds)
        // Another tab may have changed the draft too.
        await list.renew()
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
