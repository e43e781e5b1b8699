/** Looks into a video file without the browser's help. Its library is large: import this file when it is needed. */
import { ALL_FORMATS, BlobSource, Input } from 'mediabunny'

/** Whether a file holds a video, also one that this device can't show. */
export async function holdsVideo(file: Blob): Promise<boolean> {
  const input = new Input({ source: new BlobSource(file), formats: ALL_FORMATS })
  try {
    return !!(await input.getPrimaryVideoTrack())
  } catch {
    return false
  } finally {
    input.dispose()
  }
}
