import { computed, ref, watch } from 'vue'
import type { Coupon } from '@/api/coupons'
import { getSignInConfig, getSignInRewards, getSignInState, listSignInRecords, signIn, type SignInDay } from '@/api/points'
import { useBusy } from '@/core/busy'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf, isOk, succeeds, showFailure } from '@/core/request'
import { useToday } from '@/core/today'
import { toast } from '@/kit/feedback'

export const isCheckedIn = ({ isRegister }: SignInDay) => Number(isRegister) === 1

/**
 * The day to show first: the next one to check in on, or today's if that is already done. Undefined once the whole round is done.
 */
export function findCurrentDay(days: SignInDay[], canCheckIn: boolean): SignInDay | undefined {
  const nextIndex = days.findIndex((day) => !isCheckedIn(day))
  return nextIndex < 0 ? undefined : days[canCheckIn ? nextIndex : nextIndex - 1]
}

/** The round of check-in days, and the rewards of the chosen one. */
export function useDailyCheckIn() {
  const count = ref<number>()
  const days = ref<SignInDay[]>([])
  /** Undefined until it is known. */
  const canCheckIn = ref<boolean>()
  const chosen = ref<SignInDay>()
  const rewards = ref<Coupon[]>([])

  async function choose(day: SignInDay | undefined) {
    if (day?.id !== chosen.value?.id) rewards.value = []
    chosen.value = day
    await reward.load()
  }
  const reward = useRetriedLoad(async () => {
    const day = chosen.value
    const found = day && (await dataOf(getSignInRewards(day.id)))
    // Another day may have been chosen in the meantime.
    const isCurrent = chosen.value?.id === day?.id
    if (found && isCurrent) rewards.value = found.flatMap(({ coupon }) => coupon ?? [])
    return !day || !isCurrent || found !== undefined
  })

  async function loadCount(): Promise<boolean> {
    const records = await dataOf(listSignInRecords())
    if (records !== undefined) count.value = records?.length ?? 0
    return records !== undefined
  }
  async function loadDays(): Promise<boolean> {
    const found = await dataOf(getSignInConfig())
    if (found === undefined) return false
    days.value = found ?? []
    const state = await getSignInState().catch(showFailure)
    if (!isOk(state)) return false
    canCheckIn.value = state!.msg === 'N'
    await choose(findCurrentDay(days.value, canCheckIn.value))
    return true
  }
  const round = useRetriedLoad(async () => (await Promise.all([loadDays(), loadCount()])).every(Boolean))
  /** The first load has finished, whether it succeeded or not. */
  const isReady = ref(false)
  void round.load().then(() => (isReady.value = true))
  watch(useToday(), round.load)

  const [checkIn, isCheckingIn] = useBusy(async () => {
    if (!canCheckIn.value) return
    if (await succeeds(signIn())) toast('签到成功')
    // Also after a lost reply, because the day may have been signed.
    await round.load()
  })

  return { count, days, canCheckIn, chosen: computed(() => chosen.value), rewards, reward, round, isReady, choose, checkIn, isCheckingIn }
}
