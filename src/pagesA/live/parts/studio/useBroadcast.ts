import { computed, onBeforeUnmount, ref } from 'vue'
import { closeLiveRoom, getMyLiveRoom, setLiveRoomStatus, startLiveRoom, type MyLiveRoom } from '@/api/myLives'
import { useLiveRoom } from '@/components/liveRoom/room/useLiveRoom'
import { useBusy } from '@/core/busy'
import { formatDuration } from '@/core/playTime'
import { dataOf, isSameId, isTaken } from '@/core/request'
import { useBus } from '@/kit/bus'
import { keepScreenOn } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { onSeenAgain, usePageInSight } from '@/kit/inSight'
import type { LivePusherState } from '@/kit/native'
import { nav } from '@/kit/nav'
import { useLiveClock } from './liveClock'
import type { StudioCamera } from './useCamera'

/** Servers may also name the user's last live, which has ended. */
const isOpen = (live?: MyLiveRoom | null): live is MyLiveRoom => [1, 2].includes(Number(live?.liveStatus))

/** A live from its start to its end. Who leaves the page without ending it finds it open later. */
export function useBroadcast(camera: StudioCamera) {
  const room = ref<MyLiveRoom>()
  const phase = ref<'setUp' | 'onAir' | 'ended'>('setUp')
  const isPaused = ref(false)
  const isConnected = ref(true)
  /** The line to the viewers was lost and is taken up again. */
  const isReconnecting = ref(false)
  /** Whether to go on with a live that is still open, or to end it. */
  const asksToContinue = ref(false)
  const clock = useLiveClock()
  const duration = computed(() => formatDuration(clock.seconds.value))

  const isInSight = usePageInSight()
  /** The phone plays no guests before a tap, as when headphones have been pulled out. */
  const isRefused = ref(false)
  onSeenAgain(() => (isRefused.value = false))
  const playsGuests = computed(() => isInSight.value && !isRefused.value)
  const live = useLiveRoom({
    side: 'streamer',
    room: () => (phase.value === 'onAir' ? room.value : undefined),
    showsGifts: () => isInSight.value,
  })

  function showResult() {
    phase.value = 'ended'
    asksToContinue.value = false
    camera.stop()
    nav.redirect('/pagesA/live/publish/liveEndData', { liveId: room.value!.id })
  }
  /** True when the live has been ended on another phone. */
  async function showResultIfOver(): Promise<boolean> {
    const found = await dataOf(getMyLiveRoom(), { quiet: true })
    const isOver = found !== undefined && !(isOpen(found) && isSameId(found.id, room.value!.id))
    if (isOver) showResult()
    return isOver
  }

  const [goOnAir, isStarting] = useBusy(async () => {
    const { id, pushUrl = '' } = room.value!
    // A new room has not begun yet.
    if (!(await isTaken(startLiveRoom({ id }), () => asksToContinue.value && showResultIfOver()))) return
    void keepScreenOn(true)
    try {
      if (!(await camera.send(pushUrl))) return
    } catch (reason) {
      // The room is open by now, but nobody sees anything there.
      toast((reason as Error).message)
      asksToContinue.value = true
      return
    }
    phase.value = 'onAir'
    asksToContinue.value = isPaused.value = false
    clock.start()
    live.started()
    toast('直播已开启')
  })
  onBeforeUnmount(() => keepScreenOn(false))

  const [turnPause] = useBusy(async () => {
    const pauses = !isPaused.value
    if (!(await isTaken(setLiveRoomStatus({ liveId: room.value!.id, status: pauses ? 2 : 1 }), showResultIfOver))) return
    isPaused.value = pauses
    if (pauses) {
      camera.pause()
      clock.stop()
    } else {
      camera.resume()
      clock.start()
    }
  })

  const [end, isEnding] = useBusy(async () => {
    if (await isTaken(closeLiveRoom())) showResult()
  })

  useBus('netWorkStatusChange', (connected) => {
    // Another network has taken over: the push takes up its line by itself.
    if (connected === isConnected.value) return
    isConnected.value = connected
    if (phase.value !== 'onAir') return
    if (!connected) return camera.stop()
    void camera.show()
    asksToContinue.value = true
  })

  return {
    room,
    phase,
    isPaused,
    isConnected,
    isReconnecting,
    asksToContinue,
    duration,
    live,
    isRefused,
    playsGuests,
    isStarting,
    goOnAir,
    turnPause,
    end,
    /** A live that was not ended, here or on another phone. */
    async findOpenRoom() {
      const found = await dataOf(getMyLiveRoom(), { quiet: true })
      if (phase.value !== 'setUp' || isStarting.value || !isOpen(found)) return
      room.value = found
      asksToContinue.value = true
    },
    /** Hears how the camera's way to the viewers is. */
    async hear(state: LivePusherState, message = '') {
      isReconnecting.value = state === 'connecting'
      if (state !== 'failed' || isStarting.value || isEnding.value) return
      if (phase.value === 'setUp') camera.fault.value = message
      else if (phase.value === 'onAir') {
        // The push has ended, though nobody here wanted it.
        toast(message)
        if (!(await showResultIfOver())) asksToContinue.value = true
      }
    },
  }
}

export type Broadcast = ReturnType<typeof useBroadcast>
