import { expect, test } from 'vitest'
import { createPlatform } from '../../../index'
import { signIn, testCaller } from '../../../testCaller'
import { demoUser } from '../../people/records'
import { coHosts } from '../records/roomTalk'

test('who has asked for a seat waits for the streamer’s word, and cannot give it', async () => {
  const platform = createPlatform()
  const call = testCaller(platform)
  const [seller, buyer, newcomer] = await Promise.all(['13800000001', '13800000002', '13800000003'].map((phone) => signIn(platform, phone)))
  const { id: liveId } = (await call('POST /live/addLive', { liveTitle: '试播', liveClassId: 1, liveCover: '/c.png' }, seller)).data
  await call('POST /live/startLive', { id: liveId }, seller)
  const wish = platform.db(coHosts).add({ liveId, userId: demoUser.buyer, state: 'applied', createdAt: 0 })
  const before = { ...wish }
  const tryOut = async (address: string, token?: string) =>
    (await call(`POST /live/${address}`, { liveId, liveMicId: wish.id, type: 1 }, token)).code
  expect([await tryOut('selfMicAck', buyer), await tryOut('liveMicChoose', newcomer)]).toEqual([500, 500])
  // Nobody else withdraws the wish either.
  await tryOut('userLiveMicEnd', newcomer)
  expect(platform.db(coHosts).get(wish.id)).toEqual(before)
  expect(await tryOut('liveMicChoose', seller)).toBe(200)
  expect(wish).toEqual({ ...before, state: 'seated' })
  platform.close()
})
