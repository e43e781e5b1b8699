import { reactive, ref } from 'vue'
import { addShowcaseProducts, type ShowcaseGoods } from '@/api/showcase'
import { draftKeys } from '@/core/drafts'
import { isSameId, succeeds, type Id } from '@/core/request'
import { bus, useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import { onPageShow, usePage } from '@/kit/page'
import { storage } from '@/kit/storage'
import { addToLiveDraft, isInDraft, readLiveDraft } from './liveDraft'
import { goodsIdOf, shopIdOf, type WindowRecord } from './windowGoods'
import type { WindowKind } from './windowKinds'

export type ShopWindow = ReturnType<typeof useShopWindow>

interface Options {
  /** The page's loaded goods. They are updated when other pages add goods to the window or remove them. */
  goods?: () => readonly (readonly Pick<ShowcaseGoods, 'id' | 'showcase'>[])[]
  /** Tells other pages about the goods added here. */
  notifiesPages?: boolean
}

/**
 * The shop window to which a page adds goods. The page's address decides which one: that of a live stream, the draft for a stream
 * that is not created yet, or the user's own. For a short video, the chosen goods are stored for its form instead.
 */
export function useShopWindow(kind: WindowKind, { goods = () => [], notifiesPages = true }: Options = {}) {
  const { query } = usePage()
  // Some links contain the text "undefined" if there is no live stream.
  const liveId = kind.isLive && query.liveId && query.liveId !== 'undefined' ? query.liveId : undefined
  const from = (!kind.isLive && query.from) || undefined
  const isDraft = kind.isLive && !liveId
  const isForVideo = from === 'shortVideo'

  const draft = ref(readLiveDraft())
  const readDraft = () => {
    draft.value = readLiveDraft()
  }

  const updateGoods = (isIn: boolean) => (ids?: readonly Id[]) => {
    if (isDraft) return readDraft()
    for (const list of goods())
      for (const id of ids ?? []) {
        const found = list.find((one) => isSameId(one.id, id))
        if (found) found.showcase = isIn
      }
  }
  useBus('addShopcase', updateGoods(true))
  useBus('delShopcase', updateGoods(false))
  onPageShow(readDraft)

  const contains = (record: WindowRecord) => (isDraft ? isInDraft(draft.value, goodsIdOf(record)) : !!record.showcase)

  /** Goods that are being added. A second tap on them is ignored. */
  const adding = reactive(new Set<Id>())

  async function add(record: WindowRecord) {
    const prodId = goodsIdOf(record)
    if (isForVideo) {
      storage.set(draftKeys.videoGoods, { ...record, prodId })
      toast('操作成功')
      return
    }
    const item = { businessId: shopIdOf(record)!, prodId }
    if (isDraft) {
      addToLiveDraft(item)
      readDraft()
      toast(...added)
      if (notifiesPages) bus.emit('addShopcase')
      return
    }
    if (adding.has(prodId)) return
    adding.add(prodId)
    const isAdded = await succeeds(addShowcaseProducts({ data: [item], liveId }))
    adding.delete(prodId)
    if (!isAdded) return
    // In every list of the page, because several may contain the same goods.
    updateGoods(true)([prodId])
    toast(...added)
    if (notifiesPages) bus.emit('addShopcase', [prodId])
  }
  const [text, picture] = kind.addedToast
  const added = [text, 2000, picture] as const

  return {
    kind,
    liveId,
    from,
    isDraft,
    isForVideo,
    /** The query parameters for links to the window's other pages. */
    linkQuery: kind.isLive ? { liveId } : { from },
    contains,
    add,
    adding,
  }
}
