/** The steps an employee reports during an appointment. Each needs a text and pictures. */
import { endStaffService, reportStaffServiceAbnormal, startStaffService } from '@/api/lifeStaff'
import type { Person } from '@/api/lifeStoreOrders'
import { encodeAddress } from '@/components/chat/chatQuery'
import { useChanges } from '@/components/localConsole/bookings/changes'
import { askForEvidence } from '@/components/localConsole/bookings/popups'
import { nav } from '@/kit/nav'
import type { StaffVisit, VisitButton } from './visit'

const steps = {
  确定服务: {
    report: startStaffService,
    title: '上传上门凭证：',
    placeholder: '上传已到达服务地址的照片或视频，有助于商家确定您已到达服务地点',
    missingText: '请输入开始服务内容',
  },
  结束服务: {
    report: endStaffService,
    title: '上传服务结束凭证：',
    placeholder: '上传服务完成后的照片或视频，有助于商家确定您已完成服务',
    missingText: '请输入结束服务内容',
  },
  上报异常: {
    report: reportStaffServiceAbnormal,
    title: '异常原因上报：',
    placeholder: '上传异常原因，有助于平台更好的处理异常订单',
    missingText: '请输入订单异常内容',
  },
} satisfies Record<VisitButton, object>

export function useVisitActions(reload: () => Promise<unknown>) {
  const { change, isStale } = useChanges(reload)
  return (button: VisitButton, { id }: StaffVisit) => {
    if (isStale()) return
    const { report, ...question } = steps[button]
    void askForEvidence({
      ...question,
      send: ({ text: serviceEvidence, pictures: servicePic }) => change(() => report({ id, serviceEvidence, servicePic }), '操作成功'),
    })
  }
}

/** Staff write to customers with their own user accounts. */
export const openChat = ({ id: receiver, nickName: name, avatar }: Person) =>
  nav.push('/pagesA/message/chatPage', { msgType: 1, senderType: 1, receiver, receiverType: 1, name, avatar: encodeAddress(avatar) })
