import { reactive, ref } from 'vue'
import { addShowcaseProducts, type ShowcaseGoods } from '@/api/showcase'
import { draftKeys } from '@/core/drafts'
import { isSameId, isTaken, type Id } from '@/core/request'
import { bus, useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import { onPageShow, usePage } from '@/kit/page'
import { storage } from '@/kit/storage'
import { addToLiveDraft, isDrafted, readLiveDraft } from './liveDraft'
import { goodsIdOf, shopIdOf, type WindowRecord } from './windowGoods'
import type { WindowKind } from './windowKinds'

export type ShopWindow = ReturnType<typeof useShopWindow>

interface Options {
  /** The loaded goods that follow what other pages put in and take out. */
  goods?: () => readonly (readonly Pick<ShowcaseGoods, 'id' | 'showcase'>[])[]
  /** Tells the other pages what this one puts in. */
  tells?: boolean
}

/**
 * The window that a page fills, as its address says: that of a live, the draft for one that does not exist yet, the
 * user's own, or in place of a window the short video that is being published.
 */
export function useShopWindow(kind: WindowKind, { goods = () => [], tells = true }: Options = {}) {
  const { query } = usePage()
  // Addresses from elsewhere may hold the text "undefined" for no live.
  const liveId = kind.isLive && query.liveId && query.liveId !== 'undefined' ? query.liveId : undefined
  const from = (!kind.isLive && query.from) || undefined
  const isDraft = kind.isLive && !liveId
  const isForVideo = from === 'shortVideo'

  const draft = ref(readLiveDraft())
  const readDraft = () => {
    draft.value = readLiveDraft()
  }

  const follow = (isIn: boolean) => (ids?: readonly Id[]) => {
    if (isDraft) return readDraft()
    for (const list of goods())
      for (const id of ids ?? []) {
        const found = list.find((one) => isSameId(one.id, id))
        if (found) found.showcase = isIn
      }
  }
  useBus('addShopcase', follow(true))
  useBus('delShopcase', follow(false))
  onPageShow(readDraft)

  const isIn = (record: WindowRecord) => (isDraft ? isDrafted(draft.value, goodsIdOf(record)) : !!record.showcase)

  /** What is on its way in: a second tap sends nothing. */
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
      if (tells) bus.emit('addShopcase')
      return
    }
    if (adding.has(prodId)) return
    adding.add(prodId)
    const isAdded = await isTaken(addShowcaseProducts({ data: [item], liveId }))
    adding.delete(prodId)
    if (!isAdded) return
    record.showcase = true
    toast(...added)
    if (tells) bus.emit('addShopcase', [prodId])
  }
  const [text, picture] = kind.added
  const added = [text, 2000, picture] as const

  return {
    kind,
    liveId,
    from,
    isDraft,
    isForVideo,
    /** What the addresses of the window's other pages carry. */
    passes: kind.isLive ? { liveId } : { from },
    isIn,
    add,
    adding,
  }
}
