/**
 * The state and actions of a live room, shared by the viewer's and the streamer's page. Follows `room`: a new room is entered at
 * once, and undefined leaves the current one. Nothing carries over from one room to the next.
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
import { dispatchRoomMessage, type RoomMessageHandlers, type Side } from './roomMessages'

const NOTICE_MS = 5000

export interface ShownRoom {
  id: Id
  /** Shown to viewers as the first line of the chat. */
  liveTitle?: string
  /** The streamer's. */
  nickName?: string
  /** Updated here as likes come in. */
  likeNum?: number
}

interface LiveRoomOptions {
  side: Side
  /** Undefined before the live stream starts, after it ends, and while the viewer is on another page. */
  room: () => ShownRoom | undefined
  /** Whether gift animations are shown now. Gifts that arrive while it is false are not shown later. */
  showsGifts?: () => boolean
  /** For the viewer: the streamer has ended the live stream. */
  onClosed?: () => void
}

export function useLiveRoom({ side, room, showsGifts = () => true, onClosed }: LiveRoomOptions) {
  const roomId = () => room()?.id
  const { lines, add: addLine, clear: clearLines } = useChatLines()
  const gifts = useGiftQueue(() => showsGifts())
  const coHosts = useCoHosts({ side, roomId, addLine: (nickName, message) => addLine('mic', nickName, message) })

  const audience = shallowRef({ count: 0, avatars: [] as readonly string[] })
  const sentCount = ref(0)
  const pinned = shallowRef<PinnedGoods>()
  const isPaused = ref(false)

  /**
   * Gifts that are paid for but couldn't be announced, as the connection was down. They are announced once the room is entered
   * again.
   */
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

  const { enter, leave } = useMembership({ roomId, needsAudienceCount: () => !audience.value.count, onEntered: announceGifts })

  const viewerHandlers: RoomMessageHandlers = {
    LiveClose() {
      toast(`${room()?.nickName ?? ''} 直播已关闭`.trim(), NOTICE_MS)
      onClosed?.()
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
  const handlers: RoomMessageHandlers = {
    ...coHosts.handlers,
    ...(side === 'viewer' && viewerHandlers),
    // The streamer needs these too: on returning to a running live stream, they get the pinned goods from the server.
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
    if (roomId() !== undefined) dispatchRoomMessage(frame, side, roomId(), handlers)
  })

  const like = () => {
    const liveId = roomId()
    if (liveId !== undefined) likeLiveRoom({ liveId, likeCount: 1 }).catch(() => {})
  }

  function setUpRoom(isReturn: boolean) {
    const { liveTitle } = room()!
    clearLines()
    if (!isReturn) pinned.value = undefined
    // The streamer's page enters the room through `announceStart`.
    if (side === 'streamer') return
    if (liveTitle) addLine('liveTitle', '', liveTitle)
    enter()
    if (!isReturn) like()
    void coHosts.refresh()
  }
  function clearRoom() {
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
      if (before !== undefined) clearRoom()
      if (id === undefined) return leave()
      setUpRoom(id === lastId)
      lastId = id
    },
    // Messages that arrive right after the change already belong to the new room.
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => {
    clearRoom()
    // The streamer's live stream continues without the page until they end it.
    if (side === 'viewer') leave()
  })

  useBus('wsLinkSuccess', enter)
  useReconnect(coHosts.refresh)

  return {
    lines,
    /** How many messages the user has sent. */
    sentCount,
    audience,
    /** The pinned goods. The viewer can hide them by setting this to undefined. */
    pinned,
    /** Paused by the streamer. */
    isPaused,
    gifts,
    coHosts,
    like,
    /**
     * For the streamer: tells the room that the camera is sending. Call it after each start, also when an unfinished live stream
     * is resumed.
     */
    announceStart() {
      const liveId = roomId()
      if (liveId === undefined) return
      sendToRoom('LiveStart', { liveId }).catch(() => {})
      enter()
      void coHosts.refresh()
    },
    /** Leaves the room on the server at once. The caller then has to change `room` itself. */
    leave,
    /** Enters and likes the room again. Called when more rooms have loaded below this one. */
    enterAndLike() {
      enter()
      like()
    },
    /** Resolves with true once the message has been sent. It appears in the chat when the server sends it to the room. */
    async sendMessage(message: string): Promise<boolean> {
      const liveId = roomId()
      if (!message.trim()) toast('请输入内容')
      else if (liveId !== undefined)
        try {
          await sendToRoom('RoomChat', { liveId, message })
          sentCount.value += 1
          return true
        } catch (error) {
          toast((error as Error).message)
        }
      return false
    },
    /** Announces a gift that has been paid for. */
    announceGift(gift: Gift) {
      unannounced.push(gift)
      announceGifts()
    },
    /** For the streamer: pins goods for everybody in the room, or removes them when called without any. */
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
