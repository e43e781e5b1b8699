/** What the buyer is asked before something is done about a ticket, and told when an appointment stands. */
import { cancelCityAppointment, confirmCityServiceDone, type ServiceTicket } from '@/api/lifeServicesOrders'
import { useQuestion } from '@/components/orders/useQuestion'
import { useBusy } from '@/core/busy'
import { isOk, isRefusal, isTaken } from '@/core/request'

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

export function useTicketQuestions(lookAgain: () => unknown) {
  const question = useQuestion<Question, true>()

  const [complete] = useBusy(async ({ id }: ServiceTicket) => {
    if (!(await question.ask(completion))) return
    if (await isTaken(confirmCityServiceDone({ osaId: id }))) await lookAgain()
  })

  const [cancelAppointment] = useBusy(async ({ id }: ServiceTicket) => {
    if (!(await question.ask(cancellation))) return
    // What the server refuses comes as its reply, in either way.
    const reply = await cancelCityAppointment({ orderOsaId: id }).catch((reason: unknown) => ({
      code: 500,
      ...(isRefusal(reason) && (reason as { msg?: string })),
    }))
    if (isOk(reply)) await lookAgain()
    else void question.ask({ title: '无法取消预约', text: reply.msg ?? '', cancel: '', confirm: '我知道了' })
  })

  return { question, complete, cancelAppointment }
}
