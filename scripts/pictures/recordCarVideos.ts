/** npx tsx scripts/pictures/recordCarVideos.ts [id…]: records a walk around each demo car that has a video. */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { demoCars } from '../../platform/domains/cars/catalogue'
import { drawWalkRound } from './cars'
import { openVideoRecorder } from './videoRecorder'

const FRAMES_A_SECOND = 15
const SECONDS = 6

const wanted = process.argv.slice(2)
const recorder = await openVideoRecorder()
// Arguments are strings, hence the conversion of `id`. Without arguments every car with a video is
// recorded.
for (const car of demoCars.filter(({ id, video }) => video && (!wanted.length || wanted.includes(String(id))))) {
  const count = FRAMES_A_SECOND * SECONDS
  // Time starts at 0 and stops short of 1: the last of the 90 frames is drawn at 89 / 90, so the
  // walk's end doesn't repeat its start.
  const frames = Array.from({ length: count }, (_, at) => drawWalkRound(car, at / count))
  const film = await recorder.record(frames, FRAMES_A_SECOND, 400_000)
  writeFileSync(join(import.meta.dirname, '../../public', car.video), film)
  console.log(`${car.id}: ${Math.round(film.length / 1000)} kB`)
}
await recorder.close()
