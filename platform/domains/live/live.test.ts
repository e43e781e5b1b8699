import { existsSync } from 'node:fs'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createPlatform, type Platform } from '../../index'
import { signIn, testCaller } from '../../testCaller'
import { markReceived, refund } from '../mall/lifecycle/orderLife'
import { products } from '../mall/records/goods'
import { orders } from '../mall/records/orders'
import { messages } from '../messages/records'
import { balanceOf } from '../money/wallet'
import { customerServiceId, demoUser } from '../people/records'
import { clipFiles, shortVideoClips } from './records/clips'
import { liveRooms } from './records/liveRooms'
import { commissionRateOf, windowGoods } from './records/windows'
import { reports } from './reports'

const DAY = 24 * 3600_000

let platform: Platform
let call: ReturnType<typeof testCaller>
let seller: string
let buyer: string
let newcomer: string
beforeEach(async () => {
  platform = createPlatform({ now: Date.UTC(2026, 4, 1, 4) })
  call = testCaller(platform)
  ;[seller, buyer, newcomer] = (await Promise.all(
    ['13800000001', '13800000002', '13800000003'].map((phone) => signIn(platform, phone)),
  )) as [string, string, string]
})
afterEach(() => platform.close())

interface Row {
  id: number
  userId: number
  videoClassId: number
}

const paging = { pageNum: 1, pageSize: 10 }
const form = {
  title: '新视频',
  description: '试拍',
  posterUrl: '/uploads/cover.png',
  videoUrl: '/uploads/film.mp4',
  videoClassId: 2,
  watchPermi: 0,
}
const feed = async (token: string, filter = {}): Promise<Row[]> =>
  (await call('POST /live/video/list', { ...paging, ...filter }, token)).rows
const publish = async (fields = {}, token = seller): Promise<number> => {
  const { data } = await call('POST /live/video', { ...form, ...fields }, token)
  platform.schedule.advance(10_000)
  return data.id
}
const sees = async (token: string, id: number) => (await feed(token, { id }))[0]?.id === id

test('every demo video and its cover have a file', () => {
  const files = shortVideoClips.flatMap((clip) => Object.values(clipFiles(clip)))
  expect(files.filter((file) => !existsSync(`public${file}`))).toEqual([])
})

test('the feed starts over after its last video, but the feed of followed people ends', async () => {
  const found: Row[] = []
  for (let pageNum = 1; pageNum <= 20; pageNum++) found.push(...(await feed(buyer, { pageNum })))
  expect(found).toHaveLength(200)
  expect(new Set(found.slice(0, 50).map(({ id }) => id)).size).toBe(50)
  const animals = await feed(buyer, { pageNum: 30, videoClassId: 3 })
  expect(animals.map(({ videoClassId }) => videoClassId)).toEqual(Array(10).fill(3))
  expect(await feed(buyer, { pageNum: 30, followVideo: 1 })).toEqual([])
  expect(await feed(newcomer, { followVideo: 1 })).toEqual([])
})

test('after its review, others can watch, like, comment on and report a video', async () => {
  const { data } = await call('POST /live/video', form, seller)
  const mine = async () => (await call('POST /live/video/list/user', paging, seller)).rows[0]
  expect(await mine()).toMatchObject({ id: data.id, status: 0 })
  expect(await sees(buyer, data.id)).toBe(false)
  expect((await call('POST /live/video/like', { videoId: data.id }, buyer)).code).toBe(500)
  platform.schedule.advance(10_000)
  expect((await feed(buyer))[0]!.id).toBe(data.id)

  for (const address of ['like', 'like', 'collect']) await call(`POST /live/video/${address}`, { videoId: data.id }, buyer)
  expect(await mine()).toMatchObject({ likeNum: 1, collectNum: 1, userlike: 0 })
  const [liked] = (await call('POST /live/video/myLike/list', paging, buyer)).rows
  expect(liked).toMatchObject({ id: data.id, userlike: 1 })
  await call('POST /live/video/isLike', { videoId: data.id }, buyer)
  expect((await mine()).likeNum).toBe(0)

  const comment = (fields: object, token: string) => call('POST /live/video/comment', { videoId: data.id, ...fields }, token)
  const first = (await comment({ content: '在哪里？' }, buyer)).data
  const answer = (await comment({ content: '湖边', parentId: first.id, mainParentId: 0 }, seller)).data
  await comment({ content: '谢谢', parentId: answer.id, mainParentId: first.id }, buyer)
  await comment({ content: '好看' }, newcomer)
  const talk = (commentId?: number) => call('POST /live/video/getComment', { ...paging, id: data.id, commentId }, buyer)
  const { data: threads } = await talk(answer.id)
  expect(threads.map(({ content }: { content: string }) => content)).toEqual(['在哪里？', '好看'])
  expect(threads[0].children).toMatchObject([
    { content: '谢谢', parentId: first.id, replyUserName: '林夏' },
    { content: '湖边', replyUserName: '陈默' },
  ])
  expect((await mine()).commentNum).toBe(4)

  expect((await call('POST /live/video/delComment', { id: first.id, videoId: data.id }, newcomer)).code).toBe(500)
  await call('POST /live/video/delComment', { id: first.id, videoId: data.id }, buyer)
  expect(await talk(first.id)).toMatchObject({ msg: '该评论已删除', data: [{ content: '好看' }] })
  expect((await mine()).commentNum).toBe(1)
  // Authors can delete other people's comments on their videos.
  await call('POST /live/video/delComment', { id: threads[1].id, videoId: data.id }, seller)
  expect((await mine()).commentNum).toBe(0)

  const report = { videoId: data.id, reason: 3, intro: '' }
  expect([(await call('POST /live/report/', report, buyer)).code, (await call('POST /live/report/', report, buyer)).code]).toEqual([
    200, 500,
  ])
  expect(platform.db(reports).list()).toMatchObject([{ subject: 'video', subjectId: data.id, userId: demoUser.buyer }])
  const notices = (await call('POST /live/video/get/msg', paging, seller)).rows
  expect(notices.map(({ type }: { type: number }) => type)).toEqual(expect.arrayContaining([1, 2, 4]))
})

test('a refused video is visible only to its author, who is told, and can edit and submit it again', async () => {
  const { data: deleted } = await call('POST /live/video', { ...form, title: '拒绝前删除' }, seller)
  await call(`DELETE /live/video/${deleted.id}`, undefined, seller)
  const id = await publish({ title: '请拒绝我' })
  expect(await sees(buyer, id)).toBe(false)
  const told = platform.db(messages).list({ sender: customerServiceId, receiver: demoUser.seller })
  expect(told).toMatchObject([{ content: expect.stringMatching(/“请拒绝我”没有通过审核/) }])
  expect((await call('GET /live/video/isDraft', undefined, seller)).data).toMatchObject({ id, status: 2 })
  await call('PUT /live/video', { ...form, id, title: '这次好了' }, seller)
  platform.schedule.advance(10_000)
  expect(await sees(buyer, id)).toBe(true)
  expect((await call('GET /live/video/isDraft', undefined, seller)).data).toBe(null)
})

test("a video on the user's device waits for its file, which only the author can upload", async () => {
  const { data } = await call('POST /live/video', { ...form, videoUrl: 'blob:http://phone/1' }, seller)
  const send = async (url: string) => {
    const body = new FormData()
    body.append('url', url)
    body.append('file', new File(['film'], 'film.mp4', { type: 'video/mp4' }))
    return (
      await platform.fetch(new Request(`http://platform.test/api/live/video/file/upload/${data.id}`, { method: 'POST', body }))
    ).json()
  }
  platform.schedule.advance(60_000)
  expect((await call('POST /live/video/list/user', paging, seller)).rows[0].status).toBe(3)
  expect((await send('/uploads/guessed.mp4')).code).toBe(500)
  const { url } = (await send(data.videoUrl)).data
  platform.schedule.advance(10_000)
  expect((await feed(buyer))[0]).toMatchObject({ id: data.id, videoUrl: url })
  expect((await send(url)).code).toBe(500)
})

test.each([
  ['followers', 2, [true, false]],
  ['friends', 3, [true, false]],
  ['only its author', 1, [false, false]],
])('limits a video to its audience: %s', async (_, watchPermi, expected) => {
  const id = await publish({ watchPermi })
  expect([await sees(buyer, id), await sees(newcomer, id)]).toEqual(expected)
  expect(await sees(seller, id)).toBe(true)
  if (watchPermi !== 3) return
  // Friends follow each other; one direction is not enough.
  await call('POST /live/video/isFollow', { followId: demoUser.buyer }, seller)
  expect(await sees(buyer, id)).toBe(false)
})

test('a scheduled video appears at its time', async () => {
  const id = await publish({ isTiming: 1, timing: platform.schedule.now() + DAY })
  expect(await sees(buyer, id)).toBe(false)
  platform.schedule.advance(DAY)
  expect(await sees(buyer, id)).toBe(true)
})

test("users cannot change other people's videos, and nothing works without a login", async () => {
  const id = await publish()
  expect((await call('PUT /live/video', { ...form, id, watchPermi: 1 }, buyer)).code).toBe(500)
  expect((await call(`DELETE /live/video/${id}`, undefined, buyer)).code).toBe(500)
  expect((await call('POST /live/video/list', paging)).code).toBe(401)
  expect((await call('POST /product/showcase/mine/1/10', {})).code).toBe(401)
  await call(`DELETE /live/video/${id}`, undefined, seller)
  expect(await sees(buyer, id)).toBe(false)
})

test('goods in a shop window show their commission and are visible to others, but only the owner can remove them', async () => {
  const listed = (filter: object, token = seller) => call('POST /product/list/1/16', filter, token)
  const { data } = (await listed({ isShowcase: '1', ratio: 'desc' })).data
  const ratios = data.map(({ liveRatio }: { liveRatio: number }) => liveRatio)
  expect(ratios).toEqual([...ratios].sort((a, b) => b - a))
  const { id: prodId, shopId: businessId, price, liveRatio } = data.find(({ showcase }: { showcase: boolean }) => !showcase)
  for (let times = 0; times < 2; times++) await call('POST /product/showcase/addV0', { data: [{ businessId, prodId }] }, seller)
  const mine = async () => (await call('POST /product/showcase/mine/1/50', { prodName: '' }, seller)).rows
  const [entry, ...others] = await mine()
  expect(entry).toMatchObject({ prodId, distribution: liveRatio, earn: Math.round(price * liveRatio) / 100 })
  expect(others.some((other: { prodId: number }) => other.prodId === prodId)).toBe(false)
  expect((await listed({ prodId: JSON.stringify([prodId]) })).data.data).toMatchObject([{ id: prodId, showcase: true }])
  expect((await call('POST /product/showcase/list/1/10', { userId: demoUser.seller, prodId }, buyer)).data.data[0].id).toBe(prodId)

  await call('POST /product/showcase/del', { id: [entry.id] }, buyer)
  expect((await mine())[0].id).toBe(entry.id)
  await call('POST /product/showcase/del', { id: [entry.id] }, seller)
  expect((await mine())[0].id).not.toBe(entry.id)

  // A live stream has its own shop window, which only the streamer can fill.
  const { id: liveId } = platform.db(liveRooms).find({ userId: demoUser.seller, liveStatus: 0 })!
  const addition = { data: [{ businessId, prodId }], liveId }
  expect([
    (await call('POST /product/showcase/addV0', addition, buyer)).code,
    (await call('POST /product/showcase/addV0', addition, seller)).code,
  ]).toEqual([500, 200])
  expect((await call('POST /product/showcase/mine/1/16', { liveId }, seller)).rows).toMatchObject([{ prodId }])
  expect((await listed({ prodId: JSON.stringify([prodId]) })).data.data[0].showcase).toBe(false)
})

test('a sale through a shop window pays a commission a week after delivery, unless it is refunded', async () => {
  const { id: prodId, skuList } = platform.db(products).find(({ shopId, status, price }) => shopId === 3 && status === 1 && price < 1000)!
  const skuId = skuList.find(({ actualStocks }) => actualStocks > 9)!.id
  const [address] = (await call('GET /user/getAddress', undefined, buyer)).rows
  const buy = async (showcaseId: number, remark: string) => {
    const order = { buyList: [{ skuId, num: 1, showcaseId, remark }], receiverInfo: { confirm_id: address.id } }
    const { orderNumber } = (await call('POST /order/buy', order, buyer)).data
    await call('POST /order/pay/balance', { orderNumber }, buyer)
    return platform.db(orders).find({ orderNumber })!
  }
  const balance = async () => {
    const { total, unsettled, expired } = (await call('POST /order/showcase/balance', {}, seller)).data
    return [total, unsettled, expired].map((yuan) => Math.round(yuan * 100))
  }
  const listed = async (status: string) =>
    (await call('POST /order/showcase/balance/list/1/100', { status, startTime: '', endTime: '' }, seller)).rows

  platform.db(windowGoods).removeAll({ prodId })
  const before = await balance()
  await buy(demoUser.seller, 'who does not recommend the goods earns nothing')
  expect(await balance()).toEqual(before)

  await call('POST /product/showcase/addV0', { data: [{ prodId }] }, seller)
  const kept = await buy(demoUser.seller, 'kept')
  const returned = await buy(demoUser.seller, 'returned')
  await buy(demoUser.buyer, 'one’s own')
  const share = Math.round((kept.lines[0]!.total * commissionRateOf(platform.db(products).need(prodId, ''))) / 100)
  expect(await balance()).toEqual([before[0], before[1]! + 2 * share, before[2]])

  refund(platform, returned, returned.lines[0]!, returned.lines[0]!.total, true)
  expect(await balance()).toEqual([before[0], before[1]! + share, before[2]! + share])

  const wallet = balanceOf(platform, demoUser.seller)
  markReceived(platform, kept, kept.lines[0]!)
  const isPaid = async () => (await listed('3')).some(({ id }: { id: number }) => id === kept.lines[0]!.id)
  platform.schedule.advance(6 * DAY)
  expect(await isPaid()).toBe(false)
  platform.schedule.advance(2 * DAY)
  expect(await isPaid()).toBe(true)
  expect(balanceOf(platform, demoUser.seller)).toBeGreaterThanOrEqual(wallet + share)
  const sums = await Promise.all(
    ['3', '1', '4'].map(async (status) =>
      (await listed(status)).reduce((sum: number, { earn }: { earn: string }) => sum + Math.round(Number(earn) * 100), 0),
    ),
  )
  expect(await balance()).toEqual(sums)
})

test('the statistics of a single day match those of a range', async () => {
  const { data: range } = await call('POST /live/msg/data/v2', { time: '30' }, seller)
  expect(range.viewerArr).toHaveLength(30)
  const at = range.viewerArr.findLastIndex(Boolean)
  const date = new Date(platform.schedule.now() - (29 - at) * DAY).toLocaleDateString('sv-SE')
  expect((await call('POST /live/msg/data/v2', { date }, seller)).data.viewerCount).toBe(range.viewerArr[at])
  expect((await call('POST /live/msg/data/v2', { time: 7 }, buyer)).data.viewerArr).toEqual(Array(7).fill(0))
})
