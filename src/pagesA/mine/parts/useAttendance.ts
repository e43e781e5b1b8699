import { computed, ref, watch } from 'vue'
import type { Coupon } from '@/api/coupons'
import { getSignInConfig, getSignInRewards, getSignInState, listSignInRecords, signIn, type SignInDay } from '@/api/points'
import { useBusy } from '@/core/busy'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf, isOk, isTaken, tellFailure } from '@/core/request'
import { useToday } from '@/core/today'
import { toast } from '@/kit/feedback'

export const isSigned = ({ isRegister }: SignInDay) => Number(isRegister) === 1

/** The day that shows first: the one to sign, or the one signed today. None once the whole round is signed. */
export function findPresentDay(days: SignInDay[], canSign: boolean): SignInDay | undefined {
  const open = days.findIndex((day) => !isSigned(day))
  return open < 0 ? undefined : days[canSign ? open : open - 1]
}

/** The round of sign-in days, and what the chosen one brings. */
export function useAttendance() {
  const count = ref<number>()
  const days = ref<SignInDay[]>([])
  /** Undefined until it is known. */
  const canSign = ref<boolean>()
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
    // Another day may have been tapped meanwhile.
    const isMeant = chosen.value?.id === day?.id
    if (found && isMeant) rewards.value = found.flatMap(({ coupon }) => coupon ?? [])
    return !day || !isMeant || found !== undefined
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
    const state = await getSignInState().catch(tellFailure)
    if (!isOk(state)) return false
    canSign.value = state!.msg === 'N'
    await choose(findPresentDay(days.value, canSign.value))
    return true
  }
  const round = useRetriedLoad(async () => (await Promise.all([loadDays(), loadCount()])).every(Boolean))
  /** Whether today can still be signed is known, or could not be found out. */
  const isReady = ref(false)
  void round.load().then(() => (isReady.value = true))
  watch(useToday(), round.load)

  const [sign, isSigning] = useBusy(async () => {
    if (!canSign.value) return
    if (await isTaken(signIn())) toast('签到成功')
    // After a lost reply too: the day may be signed.
    await round.load()
  })

  return { count, days, canSign, chosen: computed(() => chosen.value), rewards, reward, round, isReady, choose, sign, isSigning }
}
