import type { BankCard } from '@/api/bankCards'
import { getUserBalance } from '@/api/user'
import { withdrawBalance } from '@/api/wallet'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { subtractDecimal } from '@/core/money'
import { isOk, isRefusal, needReply, tellFailure } from '@/core/request'
import { toast } from '@/kit/feedback'

const BUSY = '系统繁忙，请稍后重试!'

/** What the wallet holds, and the way out of it. `succeed` hears the amount that has left. */
export function useWithdrawal(succeed: (amount: string) => void) {
  const loaded = useLoaded(async () => (await needReply(getUserBalance())).data?.number ?? 0)
  const balance = loaded.data
  async function loadBalance(): Promise<boolean> {
    await loaded.load()
    return loaded.state.value === 'shown'
  }

  /** A withdrawal whose reply was lost, with what the wallet holds if it has arrived: it must not go out twice. */
  let lost: { amount: string; left: number } | undefined
  const hasArrived = () => !!lost && Number(balance.value) === lost.left

  const [withdraw, isWithdrawing] = useBusy(async (amount: string, card: BankCard) => {
    // Money may have come in since the page opened: what is left then proves nothing.
    if (!(await loadBalance())) return toast(BUSY)
    if (hasArrived()) return succeed(lost!.amount)
    lost = undefined
    const left = subtractDecimal(balance.value!, amount)
    try {
      const reply = await withdrawBalance({ amount: Number(amount), bankName: card.bank, bankNumber: card.number })
      if (isOk(reply)) succeed(amount)
      else toast(reply.msg)
    } catch (reason) {
      if (isRefusal(reason)) return tellFailure(reason, BUSY)
      lost = { amount, left }
      if ((await loadBalance()) && hasArrived()) return succeed(amount)
      toast(BUSY)
    }
  })
  return { loaded, loadBalance, withdraw, isWithdrawing }
}
