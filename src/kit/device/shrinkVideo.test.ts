import { expect, test, vi } from 'vitest'
import { planSound } from './shrinkVideo'

test.each([
  ['a recording for the feed keeps its sound', 2_288_000, { bitrate: 256_000 }],
  ['a long video leaves the bitrate to its picture', 1_000_000, { bitrate: 40_000, audio: expect.objectContaining({ codec: 'aac' }) }],
])('%s', async (_, bitrateBudget, plan) => {
  vi.stubGlobal('AudioEncoder', { isConfigSupported: async () => ({ supported: true }) })
  const stats = { packetCount: 200, averagePacketRate: 47, averageBitrate: 256_000 }
  const sound = { computePacketStats: async () => stats, getCodec: async () => 'aac' as const }
  expect(await planSound(sound, bitrateBudget)).toEqual(plan)
})
