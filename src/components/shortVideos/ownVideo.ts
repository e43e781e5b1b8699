import { deleteShortVideo, updateShortVideo, type ShortVideo } from '@/api/shortVideos'
import { useBusy } from '@/core/busy'
import { succeeds } from '@/core/request'
import { bus } from '@/kit/bus'
import { maskWhile, toast } from '@/kit/feedback'

export const isPublic = ({ watchPermi }: Pick<ShortVideo, 'watchPermi'>) => !Number(watchPermi)

/** What authors can do with their own videos. Both functions show the result, and resolve with true on success. */
export function useOwnVideo() {
  const [remove] = useBusy(async ({ id }: ShortVideo) => {
    if (!(await succeeds(maskWhile(deleteShortVideo(id)), () => bus.emit('refreshLiveAboutMeVideoList')))) return false
    toast('删除成功')
    bus.emit('delVideo', id)
    return true
  })

  /** Switches a video between public and private. */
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
    if (!(await succeeds(maskWhile(updateShortVideo(form))))) return false
    video.watchPermi = watchPermi
    toast(`视频可见范围修改为：${isPublic(video) ? '公开' : '仅自己可见'}`)
    bus.emit('refreshLiveAboutMeVideoList')
    return true
  })

  return { remove, changeVisibility }
}
