import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { buyGift, type Gift } from '@/api/liveGifts'
import { getLiveBalance } from '@/api/wallet'
import { subtractDecimal } from '@/core/money'
import { dataOf, isOk, isRefusal, isSameId, tellFailure, type Id } from '@/core/request'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'

const REFUSED = '赠送失败，请稍后重试'

interface Purchase {
  gift: Gift
  roomId: Id
}

/**
 * Gifts for the streamer, and the balance that pays for them. They are bought one by one, so the balance tells what has
 * become of a gift whose reply was lost: it must not be paid for twice. `delivered` can tell the room.
 */
export function useGifts(roomId: () => Id, delivered: (gift: Gift) => void) {
  const held = ref<number>()
  const waiting = shallowRef<readonly Purchase[]>([])
  /** What is left once all is paid that the person has tapped. Until it is known, the server decides. */
  const balance = computed(() => held.value && waiting.value.reduce((left, { gift }) => subtractDecimal(left, gift.price), held.value))

  function deliver({ gift, roomId: givenIn }: Purchase) {
    toast('礼物已送达~')
    // The live may have ended meanwhile.
    if (isSameId(givenIn, roomId())) delivered(gift)
  }

  async function loadBalance(options?: { quiet: boolean }): Promise<boolean> {
    const number = await dataOf(getLiveBalance(), options)
    if (number !== undefined) held.value = Number(number)
    return number !== undefined
  }

  /** The purchase whose reply was lost, with what is left if it has been paid for. */
  let lost: (Purchase & { left: number }) | undefined
  /** Goes on as after a success if the balance says so. */
  function settleLost(): Purchase | undefined {
    if (!lost || lost.left !== held.value) return undefined
    const paid = lost
    lost = undefined
    deliver(paid)
    return paid
  }

  /** False when nothing was paid, or nobody knows. */
  async function buy(purchase: Purchase): Promise<boolean> {
    const { gift } = purchase
    if (lost || held.value === undefined) {
      if (!(await loadBalance())) return false
      const paid = settleLost()
      lost = undefined
      // This tap was meant for the same gift.
      if (isSameId(paid?.gift.id, gift.id)) return true
    }
    const left = subtractDecimal(held.value, gift.price)
    try {
      const reply = await buyGift({ giftId: gift.id, number: 1 })
      if (!isOk(reply)) {
        toast(reply.msg || REFUSED)
        return false
      }
      held.value = left
      deliver(purchase)
      return true
    } catch (reason) {
      if (isRefusal(reason)) {
        tellFailure(reason, REFUSED)
        return false
      }
      lost = { ...purchase, left }
      return (await loadBalance({ quiet: true })) && !!settleLost()
    }
  }

  let last: Promise<unknown> = Promise.resolve()
  const inTurn = (step: () => Promise<unknown>) => (last = last.then(step))

  function give(gift: Gift) {
    if (Number(balance.value) < Number(gift.price)) return void toast('余额不足，请充值')
    const purchase = { gift, roomId: roomId() }
    waiting.value = [...waiting.value, purchase]
    void inTurn(async () => {
      // One before it has failed.
      if (!waiting.value.includes(purchase)) return
      const isPaid = isSameId(purchase.roomId, roomId()) && (await buy(purchase))
      waiting.value = isPaid ? waiting.value.filter((other) => other !== purchase) : []
      if (!waiting.value.length && !lost) await loadBalance({ quiet: true })
    })
  }
  onScopeDispose(() => (waiting.value = []))

  const refresh = () => inTurn(async () => (await loadBalance({ quiet: true })) && settleLost())
  useBus('wsLinkSuccess', () => lost && refresh())
  return { balance, give, refresh }
}
