import { computed, ref, watch, type Ref } from 'vue'
import { listLiveRooms, type LiveRoom } from '@/api/liveRooms'
import { getOtherUserInfo } from '@/api/user'
import { usePagedList } from '@/core/pagedList'
import { dataOf, isSameId, needList, type Id } from '@/core/request'
import { onPageReturn, useRetry } from '@/kit/page'

/** The next rooms are loaded this many rooms before the end. */
const AHEAD = 2

interface RoomsOptions {
  /** Position of the room on screen. Also set from here. */
  index: Ref<number>
  /** The room shown first. The server can't return a single room, so it is searched for in the list. */
  wantedId?: Id
  /** More rooms have loaded below the one on screen. */
  onRoomsAdded: () => void
}

/** The rooms on air. The list never ends for good: at its end, more rooms are requested again. */
export function useRooms({ index, wantedId, onRoomsAdded }: RoomsOptions) {
  const list = usePagedList(
    async (pageNum, pageSize) => ({ rows: await needList(listLiveRooms({ pageNum, pageSize, liveId: wantedId })) }),
    {
      id: ({ id }) => id,
      endsBelow: 0,
    },
  )
  const state = ref<'looking' | 'shown' | 'over'>('looking')
  /** Rooms keep their position. New ones are added at the end, wherever the server lists them. */
  const rooms = ref<LiveRoom[]>([])
  const indexOfRoom = (list: readonly LiveRoom[], wanted?: Id) => list.findIndex(({ id }) => isSameId(id, wanted))
  const current = computed<LiveRoom | undefined>(() => rooms.value[index.value])

  function addNewRooms(): boolean {
    const added = list.rows.value.filter(({ id }) => indexOfRoom(rooms.value, id) < 0)
    if (added.length) rooms.value = [...rooms.value, ...added]
    return !!added.length
  }
  function showRooms() {
    // Set the position before the rooms, so that only the wanted room is entered.
    index.value = Math.max(0, indexOfRoom(list.rows.value, wantedId))
    state.value = 'shown'
    addNewRooms()
  }

  // Runs after every load, whether the viewer asked for it or the list retried after a reconnect.
  watch(list.loading, (isLoading) => {
    if (isLoading || list.failed.value) return
    if (state.value === 'shown') {
      const isWatching = !!current.value
      if (addNewRooms() && isWatching) onRoomsAdded()
    } else if (state.value === 'looking') {
      if (wantedId === undefined || indexOfRoom(list.rows.value, wantedId) >= 0) showRooms()
      else if (list.finished.value) state.value = 'over'
      else void list.loadMore()
    }
  })
  void list.refresh()

  async function loadMoreRooms() {
    if (state.value === 'over' || list.loading.value) return
    if (list.failed.value) await list.retry()
    else await (rooms.value.length ? list.loadMore() : list.refresh())
  }
  // If nobody was on air, somebody may be by now.
  useRetry(() => !rooms.value.length && list.finished.value && loadMoreRooms())
  watch([index, () => rooms.value.length], ([place, count]) => {
    if (count && count - place <= AHEAD && !list.finished.value) void loadMoreRooms()
  })

  /** Removes the room on screen. The next one takes its place, or the previous one if there is none. */
  async function dropCurrent() {
    const removed = current.value
    if (!removed) return
    void list.removeLocally(removed)
    rooms.value = rooms.value.filter(({ id }) => id !== removed.id)
    if (!current.value) index.value = Math.max(0, rooms.value.length - 1)
    if (!rooms.value.length) await loadMoreRooms()
  }

  // The viewer may have followed or blocked the streamer on the page they return from.
  onPageReturn(async () => {
    const room = current.value
    const streamer = room && (await dataOf(getOtherUserInfo(room.userId), { quiet: true }))
    if (!streamer || room !== current.value) return
    if (Number(streamer.blocked)) void dropCurrent()
    else
      Object.assign(room, { isFollow: streamer.isFollow, fansNum: streamer.fans, followNum: streamer.follow } satisfies Partial<LiveRoom>)
  })

  return {
    list,
    state,
    rooms,
    current,
    loadMoreRooms,
    dropCurrent,
    /** For when the wanted room has closed. */
    showOthers: showRooms,
  }
}
