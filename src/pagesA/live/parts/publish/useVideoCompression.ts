import { ref } from 'vue'
import { keepScreenOn, releaseFiles, type PickedVideo } from '@/kit/device'

/** Bits per second. The feed can't show more, but phones record at many times this rate. */
const MAX_BITRATE = 2_600_000

/** Compresses a recording before it is uploaded. */
export function useVideoCompression() {
  /** Progress, undefined while nothing is being compressed. */
  const percent = ref<number>()
  let abortController: AbortController | undefined

  /** Resolves with the original video if it is small enough, can't be compressed, or the user skips this. */
  async function compress(video: PickedVideo): Promise<PickedVideo> {
    const maxBytes = (video.duration * MAX_BITRATE) / 8
    if (!maxBytes || video.size <= maxBytes) return video
    const { signal } = (abortController = new AbortController())
    const onProgress = (progress: number) => (percent.value = Math.floor(progress * 100))
    onProgress(0)
    void keepScreenOn(true)
    try {
      const { shrinkVideo } = await import('@/kit/device/shrinkVideo')
      const result = await shrinkVideo(video.file, { maxBytes, signal, onProgress })
      if ('failure' in result || signal.aborted) return video
      const file = new File([result.video], 'video.mp4', { type: 'video/mp4' })
      releaseFiles([video])
      return { ...video, file, url: URL.createObjectURL(file), size: file.size, type: file.type }
    } catch {
      return video
    } finally {
      percent.value = undefined
      void keepScreenOn(false)
    }
  }
  return { percent, compress, skip: () => abortController?.abort() }
}
