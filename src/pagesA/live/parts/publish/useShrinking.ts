import { ref } from 'vue'
import { keepScreenOn, releaseFiles, type PickedVideo } from '@/kit/device'

/** Bits a second: all that the feed can show. Phones record many times as much. */
const ENOUGH = 2_600_000

/** Makes a recording smaller before it goes up. */
export function useShrinking() {
  /** While it works: how much is done. */
  const percent = ref<number>()
  let stop: AbortController | undefined

  /** Gives the film as it is where it is small enough or can't be made smaller, and to who skips this. */
  async function shrink(film: PickedVideo): Promise<PickedVideo> {
    const maxBytes = (film.duration * ENOUGH) / 8
    if (!maxBytes || film.size <= maxBytes) return film
    const { signal } = (stop = new AbortController())
    const onProgress = (part: number) => (percent.value = Math.floor(part * 100))
    onProgress(0)
    void keepScreenOn(true)
    try {
      const { shrinkVideo } = await import('@/kit/device/shrinkVideo')
      const shrunk = await shrinkVideo(film.file, { maxBytes, signal, onProgress })
      if ('failure' in shrunk || signal.aborted) return film
      const file = new File([shrunk.video], 'video.mp4', { type: 'video/mp4' })
      releaseFiles([film])
      return { ...film, file, url: URL.createObjectURL(file), size: file.size, type: file.type }
    } catch {
      return film
    } finally {
      percent.value = undefined
      void keepScreenOn(false)
    }
  }
  return { percent, shrink, skip: () => stop?.abort() }
}
