import { expect, test } from 'vitest'
import { createPlatform } from '../../../index'
import { signIn, testCaller } from '../../../testCaller'
import { demoUser, smsCodes } from '../../people/records'
import { coHosts } from '../records/roomActivity'

test('only the streamer can accept an application for a seat', async () => {
  const platform = createPlatform()
  const call = testCaller(platform)
  const [seller, buyer, newcomer] = await Promise.all(['13800000001', '13800000002', '13800000003'].map((phone) => signIn(platform, phone)))
  const { id: liveId } = (await call('POST /live/addLive', { liveTitle: '试播', liveClassId: 1, liveCover: '/c.png' }, seller)).data
  await call('POST /live/startLive', { id: liveId }, seller)
  const application = platform.db(coHosts).add({ liveId, userId: demoUser.buyer, state: 'applied', createdAt: 0 })
  const before = { ...application }
  const attempt = async (address: string, token?: string) =>
    (await call(`POST /live/${address}`, { liveId, liveMicId: application.id, type: 1 }, token)).code
  expect([await attempt('selfMicAck', buyer), await attempt('liveMicChoose', newcomer)]).toEqual([500, 500])
  // Another viewer cannot withdraw the application either.
  await attempt('userLiveMicEnd', newcomer)
  expect(platform.db(coHosts).get(application.id)).toEqual(before)
  expect(await attempt('liveMicChoose', seller)).toBe(200)
  expect(application).toEqual({ ...before, state: 'seated' })
  platform.close()
})

test('co-hosts who signed up without a password can show their own video', async () => {
  const platform = createPlatform()
  const call = testCaller(platform)
  const seller = await signIn(platform, '13800000001')
  const codeFor = async (phone: string) => {
    await call(`GET /user/getCode?phone=${phone}`)
    return platform.db(smsCodes).get(phone)!.code
  }
  const bySms = { phonenumber: '13911112222', code: await codeFor('13911112222') }
  const byWechat = { phone: '13933334444', openId: 'wx1', code: await codeFor('13933334444') }
  await call('POST /user/wxLogin', { openid: 'wx1', token: 'token-wx1' })
  const guests = [await call('POST /user/phoneLogin', bySms), await call('POST /user/wxBinding', byWechat)]

  const { id: liveId } = (await call('POST /live/addLive', { liveTitle: '试播', liveClassId: 1, liveCover: '/c.png' }, seller)).data
  await call('POST /live/startLive', { id: liveId }, seller)
  for (const { data } of guests) {
    const { userId } = platform.tokens.find(data.access_token)!
    platform.db(coHosts).add({ liveId, userId, state: 'seated', createdAt: 0 })
    const seatFor = async (token: string) =>
      (await call('POST /live/getLiveMicList', { liveId }, token)).data.find((seat: { userId: number }) => seat.userId === userId)
    const own = await seatFor(data.access_token)
    expect(own.pushUrl).toMatch(/./)
    expect((await seatFor(seller)).liveUrl).toBe(own.liveUrl)
  }

  // Made-up people have no camera, so a clip is shown instead.
  const neighbour = demoUser.newcomer + 1
  platform.db(coHosts).add({ liveId, userId: neighbour, state: 'seated', createdAt: 0 })
  const seats = (await call('POST /live/getLiveMicList', { liveId }, seller)).data
  expect(seats.find(({ userId }: { userId: number }) => userId === neighbour).liveUrl).toMatch(/\.mp4$/)
  platform.close()
})
