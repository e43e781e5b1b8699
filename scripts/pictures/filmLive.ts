/** npx tsx scripts/pictures/filmLive.ts [clip…]: films the short videos' scenes. */
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { clipFiles, shortVideoClips } from '../../platform/domains/live/records/clips'
import { openStudio } from './film'
import { drawScene } from './live'

const FRAMES_A_SECOND = 20
const SECONDS = 5

/**
 * With no names given, every clip is filmed; names that match no clip are ignored.
 */
const wanted = process.argv.slice(2)
const studio = await openStudio()
for (const clip of shortVideoClips.filter((name) => !wanted.length || wanted.includes(name))) {
  const count = FRAMES_A_SECOND * SECONDS
  // Scene time is a fraction: 100 frames go from 0 to 0.99 and never reach 1.
  const frames = Array.from({ length: count }, (_, at) => drawScene(clip, at / count))
  // Recording runs in real time, about five seconds a clip.
  const video = await studio.record(frames, FRAMES_A_SECOND, 1_000_000)
  const file = join(import.meta.dirname, '../../public', clipFiles(clip).videoUrl)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, video)
  console.log(`${clip}: ${Math.round(video.length / 1000)} kB`)
}
await studio.close()
