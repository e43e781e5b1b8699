import { ref } from 'vue'
import type { ShortVideo } from '@/api/shortVideos'
import { useBusy } from '@/core/busy'
import { usePagedList } from '@/core/pagedList'
import type { Id } from '@/core/request'
import { useBus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { handleMissingFile, isFileMissing } from './uploadVideoFile'
import { myVideoLists, type MyVideoList } from './sources'

/** The user's own video lists, one at a time. They follow changes to videos on other pages. */
export function useMyVideos(size?: number) {
  const chosen = ref<MyVideoList>(1)
  const total = ref(0)
  const works = usePagedList(
    async (pageNum, pageSize) => {
      const type = chosen.value
      const page = await myVideoLists[type].load({ pageNum, pageSize })
      if (pageNum === 1 && type === chosen.value) total.value = page.total
      return page
    },
    { id: ({ id }) => id, size, untilEmpty: true },
  )
  function choose(type: MyVideoList) {
    chosen.value = type
    return works.restart()
  }

  const [recoverFile] = useBusy(handleMissingFile)
  /** Plays the list, starting with this video. */
  async function open(video: ShortVideo, pageSize = total.value) {
    const type = chosen.value
    if (isFileMissing(video) && !(await recoverFile(video))) return
    nav.push('/pagesA/live/shortVideoDetailPage/index', { pageNum: 1, pageSize, type, shortVideoId: video.id })
  }

  function removeByIds(ids: Id[]) {
    const gone = works.rows.value.filter(({ id }) => ids.map(String).includes(String(id)))
    if (!gone.length) return
    total.value -= gone.length
    void works.remove(...gone)
  }
  useBus('delVideo', (id: Id) => removeByIds([id]))
  useBus('uncollectIds', (ids: Id[]) => chosen.value === 3 && removeByIds(ids))
  useBus('unlikeIds', (ids: Id[]) => chosen.value === 4 && removeByIds(ids))
  useBus('refreshLiveAboutMeVideoList', works.reloadPages)

  return { chosen, works, choose, open }
}
