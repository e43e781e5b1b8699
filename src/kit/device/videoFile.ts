/**
 * Inspects a video file without the browser's own decoder. The library behind this is large: import this file only when it is
 * needed.
 */
import { ALL_FORMATS, BlobSource, Input } from 'mediabunny'

/** Whether a file contains a video, even one that this device can't play. */
export async function containsVideo(file: Blob): Promise<boolean> {
  const input = new Input({ source: new BlobSource(file), formats: ALL_FORMATS })
  try {
    return !!(await input.getPrimaryVideoTrack())
  } catch {
    return false
  } finally {
    input.dispose()
  }
}
