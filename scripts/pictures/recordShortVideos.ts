/** npx tsx scripts/pictures/recordShortVideos.ts [clip…]: records the scenes of the short videos. */
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { clipFiles, shortVideoClips } from '../../platform/domains/live/records/clips'
import { openVideoRecorder } from './videoRecorder'
import { drawScene } from './live'

const FRAMES_A_SECOND = 20
const SECONDS = 5

const wanted = process.argv.slice(2)
const recorder = await openVideoRecorder()
// Arguments are compared with the clip names exactly; a name that matches no clip is passed over
// silently.
for (const clip of shortVideoClips.filter((name) => !wanted.length || wanted.includes(name))) {
  const count = FRAMES_A_SECOND * SECONDS
  // Each clip has 100 frames, drawn at 0, 0.01 and so on up to 0.99. The scene is never asked for
  // time 1.
  const frames = Array.from({ length: count }, (_, at) => drawScene(clip, at / count))
  const video = await recorder.record(frames, FRAMES_A_SECOND, 1_000_000)
  const file = join(import.meta.dirname, '../../public', clipFiles(clip).videoUrl)
  // Creates the folder of the clip on the first run and does nothing when it is already there.
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, video)
  console.log(`${clip}: ${Math.round(video.length / 1000)} kB`)
}
await recorder.close()
