/** What publishers can do with their listings. */
import type { HouseListingKey, HouseProperty } from '@/api/houseListings'
import { cancelOwnHouseReview, deleteOwnHouse, putUpOwnHouseAgain, takeDownOwnHouse } from '@/api/houseReleases'
import { isTaken, type ApiResponse } from '@/core/request'
import { confirmDialog, toast } from '@/kit/feedback'
import { openListingForm } from '../publish/form/openForm'

interface Act {
  text: string
  /** Resolves with whether the listing may have changed. */
  run: (house: HouseProperty) => unknown
}

interface Change<Data> {
  send: (listing: HouseListingKey) => Promise<ApiResponse<Data>>
  /** Told once it has been done. */
  done: (data?: Data) => string
  /** Asked before. */
  question?: { title: string; content: string; confirmText?: string }
}

/** Resolves with whether the lists are to be loaded anew: also after a refusal, for the state was another one then. */
const change =
  <Data>({ send, done, question }: Change<Data>) =>
  async ({ id, ilk }: HouseProperty) => {
    if (question && !(await confirmDialog(question))) return false
    const sending = send({ id, ilk })
    let isOutdated = false
    const isDone = await isTaken(sending, () => (isOutdated = true))
    if (isDone) toast(done((await sending).data))
    return isDone || isOutdated
  }

const remove: Act = {
  text: '删除',
  run: change({
    question: { title: '确认要删除该房源吗？', content: '删除后，您将无法看到此房源。' },
    send: deleteOwnHouse,
    done: () => '已删除',
  }),
}
const takeDown: Act = {
  text: '立即下架',
  run: change({
    question: {
      title: '确认要下架该房源吗？',
      content: '下架后，租客将无法在平台看到此房源。您可以在「已下架」列表中重新上架',
      confirmText: '确定下架',
    },
    send: takeDownOwnHouse,
    done: () => '已下架',
  }),
}
const cancelReview: Act = {
  text: '取消审核',
  run: change({ send: cancelOwnHouseReview, done: () => '已取消审核，可在「已下架」中重新上架' }),
}
const putUpAgain: Act = {
  text: '重新上架',
  run: change({ send: putUpOwnHouseAgain, done: (listing) => (Number(listing?.status) === 2 ? '已重新上架' : '已提交，请等待审核') }),
}
const edit: Act = { text: '编辑房源', run: openListingForm }
const publishAgain: Act = { text: '重新发布', run: openListingForm }

/** By the listing's `status`. What it is mostly there for stands last. */
const acts: Record<number, readonly Act[]> = {
  0: [remove, edit, publishAgain],
  1: [cancelReview],
  2: [remove, edit, takeDown],
  5: [remove, edit, putUpAgain],
}
export const actsOf = ({ status }: HouseProperty) => acts[Number(status ?? NaN)] ?? []
