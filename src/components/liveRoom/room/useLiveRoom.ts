/**
 * What a person in a live room shares with everybody there, on the viewer's page as on the streamer's. It follows
 * `room`: another one is entered at once, none leaves the last. Nothing of a room that was left shows in the next.
 */
import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import type { LiveFrame, PinnedGoods } from '@/api/liveFrames'
import type { Gift } from '@/api/liveGifts'
import { likeLiveRoom } from '@/api/liveRooms'
import { useFrames, useReconnect } from '@/core/messageSocket'
import { isSameId, type Id } from '@/core/reply'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import { useChatLines } from './chatLines'
import { useCoHosts } from './coHosts'
import { useGiftQueue } from './giftQueue'
import { sendToRoom, useMembership } from './membership'
import { tellNews, type NewsHandlers, type Side } from './news'

const NOTICE_MS = 5000

export interface ShownRoom {
  id: Id
  /** The first line of a viewer's chat. */
  liveTitle?: string
  /** The streamer's. */
  nickName?: string
  /** Kept up to date. */
  likeNum?: number
}

interface LiveRoomOptions {
  side: Side
  /** Undefined before a live, after its end, and while the viewer looks at another page. */
  room: () => ShownRoom | undefined
  /** Whether gifts fly now; those that come meanwhile are not made up for. */
  showsGifts?: () => boolean
  /** For the viewer: the streamer has ended the live. */
  closed?: () => void
}

export function useLiveRoom({ side, room, showsGifts = () => true, closed }: LiveRoomOptions) {
  const roomId = () => room()?.id
  const { lines, add: addLine, clear: clearLines } = useChatLines()
  const gifts = useGiftQueue(() => showsGifts())
  const coHosts = useCoHosts({ side, roomId, tell: (nickName, message) => addLine('mic', nickName, message) })

  const audience = shallowRef({ count: 0, avatars: [] as readonly string[] })
  const spoken = ref(0)
  const pinned = shallowRef<PinnedGoods>()
  const isPaused = ref(false)

  /** Paid for, but the line was down: the room hears of them as soon as it can. */
  let unannounced: Gift[] = []
  function announceGifts() {
    const liveId = roomId()
    const bought = unannounced
    unannounced = []
    if (liveId === undefined) return
    for (const gift of bought)
      sendToRoom('RoomGift', { ...gift, liveId, giftId: gift.id, number: 1 }).catch(() => {
        if (isSameId(roomId(), liveId)) unannounced.push(gift)
      })
  }

  const { enter, leave } = useMembership({ roomId, wantsAudience: () => !audience.value.count, entered: announceGifts })

  const ofViewer: NewsHandlers = {
    LiveClose() {
      toast(`${room()?.nickName ?? ''} 直播已关闭`.trim(), NOTICE_MS)
      closed?.()
    },
    LivePaused() {
      isPaused.value = true
      toast('直播暂停中...', NOTICE_MS)
    },
    LiveStart() {
      isPaused.value = false
      toast('直播已恢复', NOTICE_MS)
    },
  }
  const handlers: NewsHandlers = {
    ...coHosts.handlers,
    ...(side === 'viewer' && ofViewer),
    // The streamer, too: who comes back to a live finds on show what was.
    GoodsPin: ({ prodId, pic, price }) => (pinned.value = { prodId, pic, price }),
    GoodsUnpin: () => (pinned.value = undefined),
    RoomChat: ({ message }, sender) => addLine('chat', sender, message),
    RoomGift({ name, svgaUrl }, sender) {
      addLine('gift', sender, `送出 ${name}`)
      gifts.add(svgaUrl)
    },
    OrderPlaced: ({ nickname, prodName }) => addLine('buy', nickname, `下单了 ${prodName}`),
    LikeCount: ({ likeCount }) => (room()!.likeNum = likeCount),
    AudienceCount: ({ count, avatars }) => (audience.value = { count, avatars: avatars ?? [] }),
  }
  useFrames<LiveFrame>([4, 5], (frame) => {
    if (roomId() !== undefined) tellNews(frame, side, roomId(), handlers)
  })

  const like = () => {
    const liveId = roomId()
    if (liveId !== undefined) likeLiveRoom({ liveId, likeCount: 1 }).catch(() => {})
  }

  function begin(isReturn: boolean) {
    const { liveTitle } = room()!
    clearLines()
    if (!isReturn) pinned.value = undefined
    // The streamer's page enters by `started`.
    if (side === 'streamer') return
    if (liveTitle) addLine('liveTitle', '', liveTitle)
    enter()
    if (!isReturn) like()
    void coHosts.refresh()
  }
  function leaveBehind() {
    unannounced = []
    gifts.clear()
    coHosts.clear()
    isPaused.value = false
    audience.value = { count: 0, avatars: [] }
  }

  let lastId: string | undefined
  watch(
    () => (roomId() === undefined ? undefined : String(roomId())),
    (id, before) => {
      if (before !== undefined) leaveBehind()
      if (id === undefined) return leave()
      begin(id === lastId)
      lastId = id
    },
    // A message that comes right after the change belongs to the new room already.
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => {
    leaveBehind()
    // The streamer's live goes on without the page, until it is ended.
    if (side === 'viewer') leave()
  })

  useBus('wsLinkSuccess', enter)
  useReconnect(coHosts.refresh)

  return {
    lines,
    /** How many the person has sent. */
    spoken,
    audience,
    /** The goods on show. The viewer may put them away. */
    pinned,
    /** By the streamer. */
    isPaused,
    gifts,
    coHosts,
    like,
    /** For the streamer, each time the camera has begun to send: also when an unfinished live goes on. */
    started() {
      const liveId = roomId()
      if (liveId === undefined) return
      sendToRoom('LiveStart', { liveId }).catch(() => {})
      enter()
      void coHosts.refresh()
    },
    /** Tells the server at once. Whoever calls it takes the room away. */
    leave,
    /** More rooms have loaded below this one. */
    greet() {
      enter()
      like()
    },
    /** True when it is on its way. The line shows once the server has told the room. */
    async say(message: string): Promise<boolean> {
      const liveId = roomId()
      if (!message.trim()) toast('请输入内容')
      else if (liveId !== undefined)
        try {
          await sendToRoom('RoomChat', { liveId, message })
          spoken.value += 1
          return true
        } catch (error) {
          toast((error as Error).message)
        }
      return false
    },
    /** Tells the room of a gift that has been paid for. */
    give(gift: Gift) {
      unannounced.push(gift)
      announceGifts()
    },
    /** The streamer shows goods to everybody, or with none takes them away. */
    pin(goods?: PinnedGoods) {
      const liveId = roomId()
      pinned.value = goods
      if (liveId === undefined) return
      const sent = goods ? sendToRoom('GoodsPin', { liveId, ...goods }) : sendToRoom('GoodsUnpin', { liveId })
      sent.catch(() => {})
    },
  }
}

export type LiveRoomCore = ReturnType<typeof useLiveRoom>
