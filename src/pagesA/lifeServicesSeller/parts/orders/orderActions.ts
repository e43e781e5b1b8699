/** Handles the buttons of the order cards. */
import { markLifeStoreMessagesRead } from '@/api/lifeStoreMessages'
import {
  agreeLifeStoreRefund,
  applyLifeStoreArbitration,
  cancelLifeStoreOrder,
  refuseLifeStoreRefund,
  type Person,
} from '@/api/lifeStoreOrders'
import { assignLifeStoreEmployees, type LifeStoreEmployee } from '@/api/lifeStoreStaff'
import { encodeAddress } from '@/components/chat/chatQuery'
import { useChanges } from '@/components/localConsole/bookings/changes'
import type { DeskPage } from '@/components/localConsole/bookings/desk'
import { askForEvidence } from '@/components/localConsole/bookings/popups'
import { dayOf } from '@/components/localConsole/bookings/records'
import { useBusy } from '@/core/busy'
import { showFailure } from '@/core/request'
import { confirmDialog, maskWhile } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { askForStaff } from '../staff/askForStaff'
import { activeOf, type Appointment, type DeskOrder } from './deskOrder'
import type { CardButton } from './orderCard'

export function useOrderActions(page: DeskPage, reload: () => Promise<unknown>) {
  const { change, isStale } = useChanges(reload)

  function assignStaff({ orderId }: DeskOrder, { id: orderOsaId, date, onSiteAppointment, child }: Appointment) {
    const time = { date: dayOf(date), starHour: onSiteAppointment?.start ?? '', endHour: onSiteAppointment?.end ?? '' }
    const toAssignment = ({ id: employeeId, userId }: LifeStoreEmployee) => ({
      employeeId,
      orderId,
      orderOsaId,
      childOrderId: child!.id,
      userId,
      ...time,
    })
    return askForStaff({ ...time, staffNeeded: child?.staffNeeded ?? 1 }, (staff) =>
      change(() => assignLifeStoreEmployees(staff.map(toAssignment)), '分配成功'),
    )
  }

  const [cancel] = useBusy(async (_: DeskOrder, { code }: Appointment) => {
    const question = { title: '确认取消订单', content: '取消后费用将退还顾客', confirmText: '取消订单', cancelText: '我再想想' }
    if (await confirmDialog(question)) await change(() => cancelLifeStoreOrder({ code }), '操作成功')
  })

  const refuse = ({ id: serveOrderId }: DeskOrder) =>
    askForEvidence({
      title: '拒绝退款原因：',
      placeholder: '拒绝退款原因描述，有助于平台更好的处理售后问题',
      missingText: '请输入拒绝退款原因',
      // Only the desk reloads after a refusal. Elsewhere, the buttons stay until the list is reloaded for another reason.
      send: ({ text: reason, pictures: pic }) =>
        change(() => refuseLifeStoreRefund({ serveOrderId, reason, pic }), '操作成功', { needsReload: page === 'desk' }),
    })

  const actions: Record<CardButton, (order: DeskOrder, active: Appointment) => unknown> = {
    取消订单: cancel,
    处理: assignStaff,
    申请仲裁: (_, { id: orderOsaId }) => change(() => applyLifeStoreArbitration({ orderOsaId }), '申请成功'),
    拒绝退款: refuse,
    同意退款: ({ id: serveOrderId }) => change(() => agreeLifeStoreRefund({ serveOrderId, reason: '', pic: '' }), '操作成功'),
  }
  return (button: CardButton, order: DeskOrder) => {
    if (!isStale()) void actions[button](order, activeOf(order)!)
  }
}

/** Marks the person's messages as read before it opens the chat. */
export async function openChat({ id, nickName, avatar }: Person) {
  const isStillHere = nav.rememberPage()
  try {
    await maskWhile(markLifeStoreMessagesRead({ userId: id }))
  } catch (reason) {
    return showFailure(reason)
  }
  if (!isStillHere()) return
  nav.push('/pagesA/lifeServicesSeller/message/chatPage', {
    msgType: 1,
    senderType: 6,
    receiver: id,
    receiverType: 1,
    name: nickName,
    avatar: encodeAddress(avatar),
  })
}
