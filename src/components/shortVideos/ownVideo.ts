import { deleteShortVideo, updateShortVideo, type ShortVideo } from '@/api/shortVideos'
import { useBusy } from '@/core/busy'
import { isTaken } from '@/core/request'
import { bus } from '@/kit/bus'
import { maskWhile, toast } from '@/kit/feedback'

export const isPublic = ({ watchPermi }: Pick<ShortVideo, 'watchPermi'>) => !Number(watchPermi)

/** What authors do with a video of their own. Both tell how it went, and give true when it is done. */
export function useOwnVideo() {
  const [remove] = useBusy(async ({ id }: ShortVideo) => {
    if (!(await isTaken(maskWhile(deleteShortVideo(id))))) return false
    toast('删除成功')
    bus.emit('delVideo', id)
    return true
  })

  /** Open to everyone, or to nobody else. */
  const [changeVisibility] = useBusy(async (video: ShortVideo) => {
    const {
      id,
      videoClassId,
      videoTopicId,
      title,
      videoUrl,
      posterUrl,
      lat,
      lng,
      description,
      commentPermi,
      address,
      isTiming,
      timing,
      pickUser,
    } = video
    const watchPermi = isPublic(video) ? 1 : 0
    const form = {
      id, videoClassId, videoTopicId, title, videoUrl, posterUrl, lat, lng, description, commentPermi, watchPermi, address, isTiming, timing, pickUser,
    } as const // prettier-ignore
    if (!(await isTaken(maskWhile(updateShortVideo(form))))) return false
    video.watchPermi = watchPermi
    toast(`视频可见范围修改为：${isPublic(video) ? '公开' : '仅自己可见'}`)
    bus.emit('refreshLiveAboutMeVideoList')
    return true
  })

  return { remove, changeVisibility }
}
