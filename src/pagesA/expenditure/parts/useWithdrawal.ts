import type { BankCard } from '@/api/bankCards'
import { getUserBalance } from '@/api/user'
import { withdrawBalance } from '@/api/wallet'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { subtractDecimal } from '@/core/money'
import { isOk, isRefusal, needReply, showFailure } from '@/core/request'
import { toast } from '@/kit/feedback'

const BUSY_MESSAGE = '系统繁忙，请稍后重试!'

/** The wallet's balance, and withdrawals from it. Calls `onWithdrawn` with the amount that was withdrawn. */
export function useWithdrawal(onWithdrawn: (amount: string) => Promise<void>) {
  const loaded = useLoaded(async () => (await needReply(getUserBalance())).data?.number ?? 0)
  const balance = loaded.data
  async function loadBalance(): Promise<boolean> {
    await loaded.load()
    return loaded.state.value === 'shown'
  }

  /** A withdrawal whose reply was lost, and the balance it would leave. If that is the balance now, it must not be sent again. */
  let unconfirmed: { amount: string; expectedBalance: number } | undefined
  const wasWithdrawn = () => !!unconfirmed && Number(balance.value) === unconfirmed.expectedBalance

  const [withdraw, isWithdrawing] = useBusy(async (amount: string, card: BankCard) => {
    // Needs the current balance: money may have come in since the page opened.
    if (!(await loadBalance())) return toast(BUSY_MESSAGE)
    if (wasWithdrawn()) return onWithdrawn(unconfirmed!.amount)
    unconfirmed = undefined
    const expectedBalance = subtractDecimal(balance.value!, amount)
    try {
      const reply = await withdrawBalance({ amount: Number(amount), bankName: card.bank, bankNumber: card.number })
      if (isOk(reply)) await onWithdrawn(amount)
      else toast(reply.msg)
    } catch (reason) {
      if (isRefusal(reason)) return showFailure(reason, BUSY_MESSAGE)
      unconfirmed = { amount, expectedBalance }
      if ((await loadBalance()) && wasWithdrawn()) return onWithdrawn(amount)
      toast(BUSY_MESSAGE)
    }
  })
  return { loaded, loadBalance, withdraw, isWithdrawing }
}
