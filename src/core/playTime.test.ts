import { expect, test } from 'vitest'
import { formatDuration, formatPlayTime } from './playTime'

test.each([
  [59.4, '00:59', '00:00:59'],
  [3600, '60:00', '01:00:00'],
  [360_001, '6000:01', '100:00:01'],
])('formats %d seconds as %s, or with hours as %s', (seconds, played, duration) => {
  expect([formatPlayTime(seconds), formatDuration(seconds)]).toEqual([played, duration])
})
