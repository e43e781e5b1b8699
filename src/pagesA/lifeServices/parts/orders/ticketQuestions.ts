/** Asks for confirmation before a ticket is changed, and explains why an appointment cannot be cancelled. */
import { cancelCityAppointment, confirmCityServiceDone, type ServiceTicket } from '@/api/lifeServicesOrders'
import { useAsyncPopup } from '@/components/orders/useAsyncPopup'
import { useBusy } from '@/core/busy'
import { isOk, isRefusal, succeeds } from '@/core/request'

interface Question {
  title: string
  text: string
  /** Empty where there is nothing to decide. */
  cancel: string
  confirm: string
}

const completion: Question = {
  title: '确定本次服务已完成？',
  text: '确认后，系统将向商家结算款项，同时您可以对本次服务进行评价。确定提交吗？',
  cancel: '取消',
  confirm: '确认',
}
const cancellation: Question = {
  title: '确定取消预约吗？',
  text: '取消后您能重新进行预约，若取消操作未成功，请联系商家协助取消',
  cancel: '我再想想',
  confirm: '取消预约',
}

export function useTicketQuestions(reload: () => unknown) {
  const question = useAsyncPopup<Question, true>()

  const [complete] = useBusy(async ({ id }: ServiceTicket) => {
    if (!(await question.open(completion))) return
    if (await succeeds(confirmCityServiceDone({ osaId: id }), reload)) await reload()
  })

  const [cancelAppointment] = useBusy(async ({ id }: ServiceTicket) => {
    if (!(await question.open(cancellation))) return
    // A refusal resolves (code 900) or rejects (code 500), with a message to show in both cases.
    const reply = await cancelCityAppointment({ orderOsaId: id }).catch((reason: unknown) => ({
      code: 500,
      ...(isRefusal(reason) && (reason as { msg?: string })),
    }))
    if (isOk(reply)) return reload()
    void question.open({ title: '无法取消预约', text: reply.msg ?? '', cancel: '', confirm: '我知道了' })
    // The shop may have changed the appointment. The buyer can try again meanwhile.
    void reload()
  })

  return { question, complete, cancelAppointment }
}
