import { ref } from 'vue'
import type { ShortVideo } from '@/api/shortVideos'
import { usePagedList } from '@/core/pagedList'
import type { Id } from '@/core/request'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { myVideoLists, type MyVideoList } from './sources'

/** The viewer's own lists of videos, one shown at a time. They follow what is done to a video elsewhere. */
export function useMyVideos({ size, untilEmpty }: { size?: number; untilEmpty?: boolean } = {}) {
  const chosen = ref<MyVideoList>(1)
  const total = ref(0)
  const works = usePagedList(
    async (pageNum, pageSize) => {
      const page = await myVideoLists[chosen.value].load({ pageNum, pageSize })
      if (pageNum === 1) total.value = page.total
      return page
    },
    { id: ({ id }) => id, size, untilEmpty },
  )
  function choose(type: MyVideoList) {
    chosen.value = type
    return works.restart()
  }

  /** Plays the list from this video on. */
  function open({ id, status }: ShortVideo, pageSize = total.value) {
    if (Number(status) === 3) return toast('视频正在上传，请耐心等待')
    nav.push('/pagesA/live/shortVideoDetailPage/index', { pageNum: 1, pageSize, type: chosen.value, shortVideoId: id })
  }

  function forget(ids: Id[]) {
    const gone = works.rows.value.filter(({ id }) => ids.map(String).includes(String(id)))
    if (!gone.length) return
    total.value -= gone.length
    void works.remove(...gone)
  }
  useBus('delVideo', (id: Id) => forget([id]))
  useBus('uncollectIds', (ids: Id[]) => chosen.value === 3 && forget(ids))
  useBus('unlikeIds', (ids: Id[]) => chosen.value === 4 && forget(ids))
  useBus('refreshLiveAboutMeVideoList', works.renew)

  return { chosen, works, choose, open }
}
