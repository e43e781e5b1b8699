import { computed, onBeforeUnmount, ref } from 'vue'
import { closeLiveRoom, getMyLiveRoom, setLiveRoomStatus, startLiveRoom, type MyLiveRoom } from '@/api/myLiveStreams'
import { useLeave } from '@/components/form/useLeave'
import { useLiveRoom } from '@/components/liveRoom/room/useLiveRoom'
import { useBusy } from '@/core/busy'
import { formatDuration } from '@/core/playTime'
import { dataOf, isSameId, succeeds } from '@/core/request'
import { useBus } from '@/kit/bus'
import { keepScreenOn } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { onVisibleAgain, usePageVisible } from '@/kit/visibility'
import type { LivePusherState } from '@/kit/native'
import { nav } from '@/kit/nav'
import { useLiveClock } from './liveClock'
import type { StudioCamera } from './useCamera'

/** Some servers also return the user's last live stream after it has ended. */
const isOpen = (live?: MyLiveRoom | null): live is MyLiveRoom => [1, 2].includes(Number(live?.liveStatus))

/** A live stream from start to end. It stays open if the user leaves the page without ending it. */
export function useBroadcast(camera: StudioCamera) {
  const room = ref<MyLiveRoom>()
  const phase = ref<'setUp' | 'onAir' | 'ended'>('setUp')
  const isPaused = ref(false)
  const isConnected = ref(true)
  /** The connection to the viewers was lost and is being restored. */
  const isReconnecting = ref(false)
  /** Whether to ask if a live stream that is still open should be continued or ended. */
  const showsContinueDialog = ref(false)
  const clock = useLiveClock()
  const duration = computed(() => formatDuration(clock.seconds.value))

  const isPageVisible = usePageVisible()
  /** The device only plays the guests after a tap, for example because headphones were unplugged. */
  const needsTapToPlay = ref(false)
  onVisibleAgain(() => (needsTapToPlay.value = false))
  const playsGuests = computed(() => isPageVisible.value && !needsTapToPlay.value)
  const live = useLiveRoom({
    side: 'streamer',
    room: () => (phase.value === 'onAir' ? room.value : undefined),
    showsGifts: () => isPageVisible.value,
  })

  const leave = useLeave()
  function showResult() {
    phase.value = 'ended'
    showsContinueDialog.value = false
    camera.stop()
    const { id: liveId } = room.value!
    void leave('', { after: 0, go: () => nav.redirect('/pagesA/live/publish/liveEndData', { liveId }), awayText: '直播已结束' })
  }
  /** Resolves with true if the live stream was ended on another phone. */
  async function showResultIfOver(): Promise<boolean> {
    const found = await dataOf(getMyLiveRoom(), { quiet: true })
    const isOver = found !== undefined && !(isOpen(found) && isSameId(found.id, room.value!.id))
    if (isOver) showResult()
    return isOver
  }

  /** Whoever leaves the page while the live stream is starting does not go on air. */
  let hasLeft = false
  const [goOnAir, isStarting] = useBusy(async () => {
    if (hasLeft) return
    const { id, pushUrl = '' } = room.value!
    // Only a live stream that is being continued can have ended elsewhere.
    if (!(await succeeds(startLiveRoom({ id }), () => showsContinueDialog.value && showResultIfOver())) || hasLeft) return
    void keepScreenOn(true)
    try {
      if (!(await camera.startStream(pushUrl))) return
    } catch (reason) {
      // The room is open by now, but has no picture.
      toast((reason as Error).message)
      showsContinueDialog.value = true
      return
    }
    phase.value = 'onAir'
    showsContinueDialog.value = isPaused.value = false
    clock.start()
    live.announceStart()
    toast('直播已开启')
  })
  onBeforeUnmount(() => {
    hasLeft = true
    void keepScreenOn(false)
  })

  const [togglePause] = useBusy(async () => {
    const willPause = !isPaused.value
    if (!(await succeeds(setLiveRoomStatus({ liveId: room.value!.id, status: willPause ? 2 : 1 }), showResultIfOver))) return
    isPaused.value = willPause
    if (willPause) {
      camera.pause()
      clock.stop()
    } else {
      camera.resume()
      clock.start()
    }
  })

  const [end, isEnding] = useBusy(async () => {
    if (await succeeds(closeLiveRoom())) showResult()
  })

  useBus('netWorkStatusChange', (connected) => {
    // Only the network has changed, and the stream reconnects by itself.
    if (connected === isConnected.value) return
    isConnected.value = connected
    if (phase.value !== 'onAir') return
    if (!connected) return camera.stop()
    void camera.startPreview()
    showsContinueDialog.value = true
  })

  return {
    room,
    phase,
    isPaused,
    isConnected,
    isReconnecting,
    showsContinueDialog,
    duration,
    live,
    needsTapToPlay,
    playsGuests,
    isStarting,
    goOnAir,
    togglePause,
    end,
    /** Looks for a live stream that was not ended, here or on another phone. */
    async findOpenRoom() {
      const found = await dataOf(getMyLiveRoom(), { quiet: true })
      if (phase.value !== 'setUp' || isStarting.value || !isOpen(found)) return
      room.value = found
      showsContinueDialog.value = true
    },
    /** Called with each change in the camera's connection to the viewers. */
    async handleCameraState(state: LivePusherState, message = '') {
      isReconnecting.value = state === 'connecting'
      // A question here would lead the user to end the live stream on the other device.
      if (state === 'replaced' && phase.value === 'onAir') return leave(message, { after: 0 })
      if (state !== 'failed' || isStarting.value || isEnding.value) return
      if (phase.value === 'setUp') camera.error.value = message
      else if (phase.value === 'onAir') {
        // The stream broke off by itself.
        toast(message)
        if (!(await showResultIfOver())) showsContinueDialog.value = true
      }
    },
  }
}

export type Broadcast = ReturnType<typeof useBroadcast>
