import { computed, reactive, ref, watch, type Ref } from 'vue'
import { listVideoClasses, type ShortVideo } from '@/api/shortVideos'
import { useLoaded } from '@/core/loaded'
import { usePagedList } from '@/core/pagedList'
import { isSameId, needList, needReply, type Id } from '@/core/request'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import type { VideoSource } from './sources'

/** So many videos before the last one, the next are asked for. */
const AHEAD = 4

/** The videos of a source, loaded as the viewer comes near their end. `index` is the place of the shown one. */
export function useFeedVideos(source: VideoSource, index: Ref<number>) {
  const { isList = false, size = 10, startAt, sharedId, hasClasses = false } = source
  const classId = ref<Id>('')
  const list = usePagedList(
    async (pageNum, pageSize) => {
      const { rows, total } = await needReply(source.load({ pageNum, pageSize }, classId.value))
      if (isList) return { rows, total }
      if (pageNum === 1) known.clear()
      // A feed goes on for as long as its pages are full, whatever it counts.
      return { rows: rows && !isInVain(rows) ? rows.map(keepRecord) : [] }
    },
    { size, id: isList ? ({ id }) => id : undefined, goesRound: !isList },
  )

  /** Deleted, blocked or not liked: these stay away, also when the server sends them again. */
  const gone = reactive(new Set<string>())

  /** The videos of a feed. One that comes again is the record that it was, with all that has been done to it. */
  const known = new Map<string, ShortVideo>()
  function keepRecord(video: ShortVideo): ShortVideo {
    const id = String(video.id)
    if (!known.has(id)) known.set(id, video)
    return known.get(id)!
  }
  /** Whether nothing of a whole round shows, to which the page is the last: the feed would ask without end. */
  function isInVain(page: ShortVideo[]): boolean {
    const isUnwanted = ({ id }: ShortVideo) => gone.has(String(id)) || isSameId(id, sharedId)
    if (!page.every((video) => known.has(String(video.id)) && isUnwanted(video))) return false
    const { length } = list.rows.value
    return length - 1 - list.rows.value.findLastIndex((video) => !isUnwanted(video)) + page.length >= known.size
  }

  const videos = computed(() => {
    const shared = sharedId === undefined ? -1 : list.rows.value.findIndex(({ id }) => isSameId(id, sharedId))
    return list.rows.value.filter(({ id, status }, at) => {
      if (gone.has(String(id)) || (isList && Number(status) === 3)) return false
      return at === shared || !isSameId(id, sharedId)
    })
  })
  const current = computed<ShortVideo | undefined>(() => videos.value[index.value])

  function begin() {
    const placeOf = (wanted?: Id) => videos.value.findIndex(({ id }) => isSameId(id, wanted))
    if (startAt !== undefined) index.value = Math.max(0, placeOf(startAt))
    if (sharedId !== undefined && placeOf(sharedId) < 0 && current.value) toast('视频不存在或已删除')
  }
  // The place first: no video but the wanted one is shown.
  watch(list.rows, begin, { once: true, flush: 'sync' })
  void list.refresh()

  /** Asks for the next videos, once more when they have failed to come. */
  const goOn = () => (list.failed.value ? list.retry() : list.loadMore())
  watch([index, list.rows, () => videos.value.length], () => {
    if (videos.value.length - index.value <= AHEAD) void goOn()
  })

  const loadedClasses = useLoaded(async () => (hasClasses ? needList(listVideoClasses()) : []))
  const classes = computed(() => [{ id: '', className: '全部' }, ...(loadedClasses.data.value ?? [])])
  function chooseClass(id: Id) {
    classId.value = id
    index.value = 0
    void list.restart()
  }

  /** Takes videos out; the next one moves up, or the one before where there is none. */
  function drop(...dropped: ShortVideo[]) {
    const ids = dropped.map(({ id }) => String(id))
    const before = videos.value.slice(0, index.value).filter(({ id }) => !ids.includes(String(id))).length
    for (const id of ids) gone.add(id)
    if (isList) for (const video of dropped) void list.drop(video)
    index.value = Math.max(0, Math.min(before, videos.value.length - 1))
  }
  useBus('delVideo', (deleted: Id) => drop(...list.rows.value.filter(({ id }) => isSameId(id, deleted))))

  const videosBy = (userId: Id) => list.rows.value.filter((other) => isSameId(other.userId, userId))

  return { list, goOn, videos, current, classes, classId, chooseClass, drop, videosBy }
}
