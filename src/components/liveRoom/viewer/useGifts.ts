import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { buyGift, type Gift } from '@/api/liveGifts'
import { getLiveBalance } from '@/api/wallet'
import { subtractDecimal } from '@/core/money'
import { dataOf, isOk, isRefusal, isSameId, showFailure, type Id } from '@/core/request'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'

const REFUSED = '赠送失败，请稍后重试'

interface Purchase {
  gift: Gift
  roomId: Id
}

/**
 * Buys gifts for the streamer and keeps the balance that pays for them. Gifts are bought one at a time, so that after a lost
 * reply the balance shows whether the gift was paid for, and nothing is paid twice. `onDelivered` is called for each paid gift,
 * to announce it to the room.
 */
export function useGifts(roomId: () => Id, onDelivered: (gift: Gift) => void) {
  const serverBalance = ref<number>()
  const waiting = shallowRef<readonly Purchase[]>([])
  /**
   * What remains once everything tapped so far is paid for. While it is unknown, the server decides whether the money is enough.
   */
  const balance = computed(
    () => serverBalance.value && waiting.value.reduce((left, { gift }) => subtractDecimal(left, gift.price), serverBalance.value),
  )

  function deliver({ gift, roomId: givenIn }: Purchase) {
    toast('礼物已送达~')
    // The live stream may have ended meanwhile.
    if (isSameId(givenIn, roomId())) onDelivered(gift)
  }

  async function loadBalance(options?: { quiet: boolean }): Promise<boolean> {
    const number = await dataOf(getLiveBalance(), options)
    if (number !== undefined) serverBalance.value = Number(number)
    return number !== undefined
  }

  /** The purchase whose reply was lost, and the balance to expect if it was paid for. */
  let lost: (Purchase & { expectedBalance: number }) | undefined
  /** Treats the lost purchase as successful if the balance matches. */
  function settleLost(): Purchase | undefined {
    if (!lost || lost.expectedBalance !== serverBalance.value) return undefined
    const paid = lost
    lost = undefined
    deliver(paid)
    return paid
  }

  /** Resolves with false when nothing was paid or the outcome is unknown. */
  async function buy(purchase: Purchase): Promise<boolean> {
    const { gift } = purchase
    if (lost || serverBalance.value === undefined) {
      if (!(await loadBalance())) return false
      const paid = settleLost()
      lost = undefined
      // This tap repeated the lost purchase, which turned out to be paid for.
      if (isSameId(paid?.gift.id, gift.id)) return true
    }
    const expectedBalance = subtractDecimal(serverBalance.value, gift.price)
    try {
      const reply = await buyGift({ giftId: gift.id, number: 1 })
      if (!isOk(reply)) {
        toast(reply.msg || REFUSED)
        return false
      }
      serverBalance.value = expectedBalance
      deliver(purchase)
      return true
    } catch (reason) {
      if (isRefusal(reason)) {
        showFailure(reason, REFUSED)
        return false
      }
      lost = { ...purchase, expectedBalance }
      return (await loadBalance({ quiet: true })) && !!settleLost()
    }
  }

  let last: Promise<unknown> = Promise.resolve()
  const enqueue = (step: () => Promise<unknown>) => (last = last.then(step))

  function sendGift(gift: Gift) {
    if (Number(balance.value) < Number(gift.price)) return void toast('余额不足，请充值')
    const purchase = { gift, roomId: roomId() }
    waiting.value = [...waiting.value, purchase]
    void enqueue(async () => {
      // An earlier purchase has failed, which cancels those waiting behind it.
      if (!waiting.value.includes(purchase)) return
      const isPaid = isSameId(purchase.roomId, roomId()) && (await buy(purchase))
      waiting.value = isPaid ? waiting.value.filter((other) => other !== purchase) : []
      if (!waiting.value.length && !lost) await loadBalance({ quiet: true })
    })
  }
  onScopeDispose(() => (waiting.value = []))

  const refresh = () => enqueue(async () => (await loadBalance({ quiet: true })) && settleLost())
  useBus('wsLinkSuccess', () => lost && refresh())
  return { balance, sendGift, refresh }
}
