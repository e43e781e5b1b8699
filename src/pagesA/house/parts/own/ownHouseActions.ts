/** Actions for the user's own listings. */
import type { HouseListingKey, HouseProperty } from '@/api/houseListings'
import { cancelOwnHouseReview, deleteOwnHouse, republishOwnHouse, takeDownOwnHouse } from '@/api/houseReleases'
import { succeeds, type ApiResponse } from '@/core/request'
import { confirmDialog, toast } from '@/kit/feedback'
import { openListingForm } from '../publish/form/openForm'

interface HouseAction {
  text: string
  /** Resolves with true if the listing may have changed. */
  run: (house: HouseProperty) => unknown
}

interface Change<Data> {
  send: (listing: HouseListingKey) => Promise<ApiResponse<Data>>
  /** Message after the change. */
  successText: (data?: Data) => string
  /** Confirmation before the change. */
  question?: { title: string; content: string; confirmText?: string }
}

/** Resolves with true if the lists have to reload. That includes refused changes, because the state shown is then outdated. */
const confirmAndSend =
  <Data>({ send, successText, question }: Change<Data>) =>
  async ({ id, ilk }: HouseProperty) => {
    if (question && !(await confirmDialog(question))) return false
    const sending = send({ id, ilk })
    let isOutdated = false
    const isDone = await succeeds(sending, () => (isOutdated = true))
    if (isDone) toast(successText((await sending).data))
    return isDone || isOutdated
  }

const remove: HouseAction = {
  text: '删除',
  run: confirmAndSend({
    question: { title: '确认要删除该房源吗？', content: '删除后，您将无法看到此房源。' },
    send: deleteOwnHouse,
    successText: () => '已删除',
  }),
}
const takeDown: HouseAction = {
  text: '立即下架',
  run: confirmAndSend({
    question: {
      title: '确认要下架该房源吗？',
      content: '下架后，租客将无法在平台看到此房源。您可以在「已下架」列表中重新上架',
      confirmText: '确定下架',
    },
    send: takeDownOwnHouse,
    successText: () => '已下架',
  }),
}
const cancelReview: HouseAction = {
  text: '取消审核',
  run: confirmAndSend({ send: cancelOwnHouseReview, successText: () => '已取消审核，可在「已下架」中重新上架' }),
}
const republish: HouseAction = {
  text: '重新上架',
  run: confirmAndSend({
    send: republishOwnHouse,
    successText: (listing) => (Number(listing?.status) === 2 ? '已重新上架' : '已提交，请等待审核'),
  }),
}
const edit: HouseAction = { text: '编辑房源', run: openListingForm }
const publishAgain: HouseAction = { text: '重新发布', run: openListingForm }

/** Actions by the listing's `status`. The main action comes last. */
const actionsByStatus: Record<number, readonly HouseAction[]> = {
  0: [remove, edit, publishAgain],
  1: [cancelReview],
  2: [remove, edit, takeDown],
  5: [remove, edit, republish],
}
export const actionsOf = ({ status }: HouseProperty) => actionsByStatus[Number(status ?? NaN)] ?? []
