import { computed, reactive, ref, watch, type Ref } from 'vue'
import { listVideoClasses, type ShortVideo } from '@/api/shortVideos'
import { useLoaded } from '@/core/loaded'
import { usePagedList } from '@/core/pagedList'
import { isSameId, needList, needReply, type Id } from '@/core/request'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import type { VideoSource } from './sources'

/** The next videos are loaded when this many are left. */
const PRELOAD_COUNT = 4

/** Loads the videos of a source, and more when the viewer gets near the end. `index` is the position of the shown video. */
export function useFeedVideos(source: VideoSource, index: Ref<number>) {
  const { isList = false, size = 10, startAt, sharedId, hasClasses = false } = source
  const classId = ref<Id>('')
  const list = usePagedList(
    async (pageNum, pageSize) => {
      const { rows, total } = await needReply(source.load({ pageNum, pageSize }, classId.value))
      if (isList) return { rows, total }
      if (pageNum === 1) knownVideos.clear()
      // A feed continues as long as its pages are full, whatever `total` says.
      return { rows: rows && !isFeedExhausted(rows) ? rows.map(reuseRecord) : [] }
    },
    { size, id: isList ? ({ id }) => id : undefined, isLooping: !isList },
  )

  /** Videos that were deleted, blocked or dismissed. They stay hidden, even if the server sends them again. */
  const hiddenIds = reactive(new Set<string>())

  /** The videos of a feed. A repeated video keeps its earlier record, and with it the viewer's likes. */
  const knownVideos = new Map<string, ShortVideo>()
  function reuseRecord(video: ShortVideo): ShortVideo {
    const id = String(video.id)
    if (!knownVideos.has(id)) knownVideos.set(id, video)
    return knownVideos.get(id)!
  }
  /** Whether the feed has gone round once since the last video that can be shown. It would otherwise load forever. */
  function isFeedExhausted(page: ShortVideo[]): boolean {
    const isUnwanted = ({ id }: ShortVideo) => hiddenIds.has(String(id)) || isSameId(id, sharedId)
    if (!page.every((video) => knownVideos.has(String(video.id)) && isUnwanted(video))) return false
    const { length } = list.rows.value
    return length - 1 - list.rows.value.findLastIndex((video) => !isUnwanted(video)) + page.length >= knownVideos.size
  }

  const videos = computed(() => {
    const shared = sharedId === undefined ? -1 : list.rows.value.findIndex(({ id }) => isSameId(id, sharedId))
    return list.rows.value.filter(({ id, status }, at) => {
      if (hiddenIds.has(String(id)) || (isList && Number(status) === 3)) return false
      return at === shared || !isSameId(id, sharedId)
    })
  })
  const current = computed<ShortVideo | undefined>(() => videos.value[index.value])

  function selectFirstVideo() {
    const indexOfVideo = (wanted?: Id) => videos.value.findIndex(({ id }) => isSameId(id, wanted))
    if (startAt !== undefined) index.value = Math.max(0, indexOfVideo(startAt))
    if (sharedId !== undefined && indexOfVideo(sharedId) < 0 && current.value) toast('视频不存在或已删除')
  }
  // Runs before the first render, so that no other video is shown first.
  watch(list.rows, selectFirstVideo, { once: true, flush: 'sync' })
  void list.refresh()

  /** Loads the next videos, or tries again if that has failed. */
  const loadNext = () => (list.failed.value ? list.retry() : list.loadMore())
  watch([index, list.rows, () => videos.value.length], () => {
    if (videos.value.length - index.value <= PRELOAD_COUNT) void loadNext()
  })

  const loadedClasses = useLoaded(async () => (hasClasses ? needList(listVideoClasses()) : []))
  const classes = computed(() => [{ id: '', className: '全部' }, ...(loadedClasses.data.value ?? [])])
  function chooseClass(id: Id) {
    classId.value = id
    index.value = 0
    void list.restart()
  }

  /** Removes videos. The next one takes their place, or at the end the previous one. */
  function drop(...dropped: ShortVideo[]) {
    const ids = dropped.map(({ id }) => String(id))
    const before = videos.value.slice(0, index.value).filter(({ id }) => !ids.includes(String(id))).length
    for (const id of ids) hiddenIds.add(id)
    if (isList) for (const video of dropped) void list.removeLocally(video)
    index.value = Math.max(0, Math.min(before, videos.value.length - 1))
  }
  useBus('delVideo', (deleted: Id) => drop(...list.rows.value.filter(({ id }) => isSameId(id, deleted))))

  const videosBy = (userId: Id) => list.rows.value.filter((other) => isSameId(other.userId, userId))

  return { list, loadNext, videos, current, classes, classId, chooseClass, drop, videosBy }
}
