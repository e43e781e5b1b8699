import { computed, ref, watch, type Ref } from 'vue'
import { listLiveRooms, type LiveRoom } from '@/api/liveRooms'
import { getOtherUserInfo } from '@/api/user'
import { usePagedList } from '@/core/pagedList'
import { dataOf, isSameId, needList, type Id } from '@/core/request'
import { onPageReturn, useRetry } from '@/kit/page'

/** So many rooms from the last one, the next are asked for. */
const AHEAD = 2

interface RoomsOptions {
  /** The place of the shown room. */
  index: Ref<number>
  /** The room to begin with. There is no question for a single one: it is looked for in the list. */
  wantedId?: Id
  /** More rooms have come below the shown one. */
  grown: () => void
}

/** The rooms on air. Nothing ends the list for good: whoever comes to its end asks for more. */
export function useRooms({ index, wantedId, grown }: RoomsOptions) {
  const list = usePagedList(
    async (pageNum, pageSize) => ({ rows: await needList(listLiveRooms({ pageNum, pageSize, liveId: wantedId })) }),
    {
      id: ({ id }) => id,
      endsBelow: 0,
    },
  )
  const state = ref<'looking' | 'shown' | 'over'>('looking')
  /** They keep their places: what has opened meanwhile comes to the end, wherever the server lists it. */
  const rooms = ref<LiveRoom[]>([])
  const placeOf = (list: readonly LiveRoom[], wanted?: Id) => list.findIndex(({ id }) => isSameId(id, wanted))
  const current = computed<LiveRoom | undefined>(() => rooms.value[index.value])

  function takeNew(): boolean {
    const added = list.rows.value.filter(({ id }) => placeOf(rooms.value, id) < 0)
    if (added.length) rooms.value = [...rooms.value, ...added]
    return !!added.length
  }
  function show() {
    // The place first: no room but the wanted one is entered.
    index.value = Math.max(0, placeOf(list.rows.value, wantedId))
    state.value = 'shown'
    takeNew()
  }

  // Whoever has asked for them: the viewer, or the list itself once the line is back.
  watch(list.loading, (isLoading) => {
    if (isLoading || list.failed.value) return
    if (state.value === 'shown') {
      const isWatching = !!current.value
      if (takeNew() && isWatching) grown()
    } else if (state.value === 'looking') {
      if (wantedId === undefined || placeOf(list.rows.value, wantedId) >= 0) show()
      else if (list.finished.value) state.value = 'over'
      else void list.loadMore()
    }
  })
  void list.refresh()

  async function goOn() {
    if (state.value === 'over' || list.loading.value) return
    if (list.failed.value) await list.retry()
    else await (rooms.value.length ? list.loadMore() : list.refresh())
  }
  // Where nobody was on air, somebody may be by now.
  useRetry(() => !rooms.value.length && list.finished.value && goOn())
  watch([index, () => rooms.value.length], ([place, count]) => {
    if (count && count - place <= AHEAD && !list.finished.value) void goOn()
  })

  /** The shown room goes. The next one takes its place, or the one before where there is none. */
  async function dropCurrent() {
    const gone = current.value
    if (!gone) return
    void list.drop(gone)
    rooms.value = rooms.value.filter(({ id }) => id !== gone.id)
    if (!current.value) index.value = Math.max(0, rooms.value.length - 1)
    if (!rooms.value.length) await goOn()
  }

  // On the streamer's page the viewer may have followed or blocked them.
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
    goOn,
    dropCurrent,
    /** The wanted one is over. */
    showOthers: show,
  }
}
