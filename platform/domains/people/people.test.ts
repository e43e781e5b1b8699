import { afterEach, beforeEach, expect, test } from 'vitest'
import type { SystemNotice } from '@/api/messages'
import { createPlatform, type Platform } from '../../index'
import { signIn, testCaller } from '../../testCaller'
import { noticeKinds } from '../messages/records'
import { readBirthday } from './profile'
import { demoUser } from './records'

let platform: Platform
let call: ReturnType<typeof testCaller>
let seller: string
let buyer: string
beforeEach(async () => {
  platform = createPlatform({ now: Date.UTC(2026, 4, 1, 4) })
  call = testCaller(platform)
  ;[seller, buyer] = (await Promise.all(['13800000001', '13800000002'].map((phone) => signIn(platform, phone)))) as [string, string]
})
afterEach(() => platform.close())

const paging = { pageNum: 1, pageSize: 100 }
const other = async (id: number, token: string) => (await call(`POST /user/getInfo/${id}`, undefined, token)).data

test("blocking somebody ends follows in both directions, and hides each other's videos and moments", async () => {
  const videosOf = async (userId: number, token: string) =>
    (await call('POST /live/video/list/userIds', { ...paging, userId }, token)).rows.length
  const momentsOf = async (userId: number, token: string) => (await call('POST /user/getMoments', { ...paging, userId }, token)).rows.length
  expect(await other(demoUser.seller, buyer)).toMatchObject({ isFollow: 1, isBlock: 0, blocked: 0 })
  expect(Math.min(await videosOf(demoUser.seller, buyer), await momentsOf(demoUser.seller, buyer))).toBeGreaterThan(0)

  await call('POST /live/block', { type: 4, blockId: demoUser.seller }, buyer)
  expect(await other(demoUser.seller, buyer)).toMatchObject({ isFollow: 0, isBlock: 1, blocked: 1 })
  expect(await other(demoUser.buyer, seller)).toMatchObject({ isFollow: 0, isBlock: 0, blocked: 1 })
  expect([await videosOf(demoUser.seller, buyer), await momentsOf(demoUser.seller, buyer), await videosOf(demoUser.buyer, seller)]).toEqual(
    [0, 0, 0],
  )
  const feed = (await call('POST /live/video/list', paging, buyer)).rows
  expect(feed.some(({ userId }: { userId: number }) => userId === demoUser.seller)).toBe(false)
  expect((await call('POST /live/video/follow', { followId: demoUser.buyer }, seller)).code).toBe(500)
  expect((await call('POST /live/block/list', paging, buyer)).rows[0]).toMatchObject({ blockId: demoUser.seller, userName: '林夏' })

  await call('POST /live/block/cancel', { id: demoUser.seller }, buyer)
  expect(await other(demoUser.seller, buyer)).toMatchObject({ isFollow: 0, isBlock: 0, blocked: 0 })
})

test('following twice counts once, and the lists match the counters', async () => {
  for (let times = 0; times < 2; times++) await call('POST /live/video/follow', { followId: 12 }, buyer)
  expect(await call('GET /user/fans/isFans/12', undefined, buyer)).toMatchObject({ msg: '1' })
  const { follow, fans } = (await call('GET /user/getInfo', undefined, buyer)).data
  const listed = async (list: string) => (await call(`POST /user/fans/${list}`, { ...paging, userId: demoUser.buyer }, buyer)).data
  expect((await listed('getFollowList'))[0]).toMatchObject({ userId: 12, isFollow: 1 })
  expect([(await listed('getFollowList')).length, (await listed('getFansList')).length]).toEqual([follow, fans])
  expect((await call('POST /live/video/follow', { followId: demoUser.buyer }, buyer)).code).toBe(500)
})

test.each([
  ['1990-03-07', 36, '双鱼座'],
  ['2000-05-02', 25, '金牛座'],
  ['1999-12-31', 26, '摩羯座'],
  ['', '', ''],
])('reads the age and the star sign from the birthday "%s"', (birthday, years, argAndCon) => {
  expect(readBirthday(birthday, new Date(2026, 4, 1, 12).getTime())).toEqual({ years, argAndCon })
})

test('a profile update changes only the fields that users may edit', async () => {
  const change = (fields: object) => call('POST /user/update', fields, buyer)
  expect((await change({ nickName: '小陈', introduce: '', sex: '1', inviterId: 'OR100001', point: 99999, phone: '' })).code).toBe(200)
  expect((await call('GET /user/getInfo', undefined, buyer)).data).toMatchObject({
    nickName: '小陈',
    introduce: '',
    userName: 'chenmo',
    inviterId: 1,
    point: 860,
    phonenumber: '13800000002',
  })
  for (const fields of [{ userName: 'linxia' }, { userName: '13800000001' }, { userName: 'a@b' }, { inviterId: 987654 }])
    expect((await change(fields)).code).toBe(500)
})

test('a moment can be drafted, published, liked and commented on', async () => {
  const form = {
    status: 1,
    infoDto: { text: '看海@林夏', pic: ['/uploads/1.png'], video: '' },
    posterUrl: '',
    topic: '周末',
    address: '',
    pickUser: 1,
    isTiming: 0,
    timing: '',
    isCache: 1,
  }
  await call('POST /user/moment/addCache', form, buyer)
  expect(JSON.parse((await call('GET /user/moment/getCacheMoment', undefined, buyer)).data.info)).toEqual(form.infoDto)
  const { id } = (await call('POST /user/moment/addMoments', { ...form, isCache: 0 }, buyer)).data
  expect((await call('GET /user/moment/getCacheMoment', undefined, buyer)).data).toBe(null)
  expect((await call('POST /user/moment/addMoments', { ...form, topic: '', infoDto: { text: ' ' } }, buyer)).code).toBe(500)

  const detail = async (token: string) => (await call(`GET /user/momentsById?id=${id}`, undefined, token)).data[0]
  expect((await call('POST /user/moment/follow', paging, seller)).rows[0]).toMatchObject({
    id,
    text: '周末\n看海@林夏',
    pic: '["/uploads/1.png"]',
    userName: '陈默',
  })
  const praise = async () => (await call('POST /user/praise', { momentsId: id }, seller)).msg
  expect([await praise(), (await detail(seller)).praiseNumber, await praise(), (await detail(seller)).praiseNumber]).toEqual([
    '点赞成功',
    1,
    '取消点赞',
    0,
  ])

  const comment = async (info: string, token: string, parentId?: number) =>
    (await call('POST /user/evaluate', { momentsId: id, info, parentId }, token)).data?.id
  const first = await comment('真好', seller)
  const answer = await comment('一起来', buyer, first)
  await comment('好', seller, answer)
  const talk = (commentId?: number) => call('POST /user/getEvaluate', { id, commentId }, seller)
  expect((await talk()).rows).toMatchObject([
    {
      info: '真好',
      child: [
        { info: '一起来', momentsName: '林夏' },
        { info: '好', momentsName: '陈默' },
      ],
    },
  ])
  expect((await detail(seller)).evaluateNumber).toBe(3)
  const stranger = await signIn(platform, '13800000003')
  expect((await call(`DELETE /user/delEvaluate/${first}`, undefined, stranger)).code).toBe(500)
  await call(`DELETE /user/delEvaluate/${first}`, undefined, seller)
  expect(await talk(first)).toMatchObject({ rows: [], msg: '该评论已删除' })

  expect((await call(`DELETE /user/moment/delMoments/${id}`, undefined, seller)).code).toBe(500)
  await call(`DELETE /user/moment/delMoments/${id}`, undefined, buyer)
  expect((await call(`GET /user/momentsById?id=${id}`, undefined, buyer)).code).toBe(500)
})

test('only the author sees a private moment, or a scheduled one before its time', async () => {
  const write = async (fields: object) =>
    (await call('POST /user/moment/addMoments', { status: 1, topic: '你好', ...fields }, seller)).data.id
  const seen = async (id: number) => (await call(`GET /user/momentsById?id=${id}`, undefined, buyer)).code === 200
  const [secret, later] = [await write({ status: 2 }), await write({ isTiming: 1, timing: String(platform.schedule.now() + 60_000) })]
  expect([await seen(secret), await seen(later)]).toEqual([false, false])
  platform.schedule.advance(60_000)
  expect([await seen(secret), await seen(later)]).toEqual([false, true])
})

test('every notice about a comment leads to that comment and quotes it', async () => {
  interface Comment {
    id: number
    content?: string
    info?: string
    children?: Comment[]
    child?: Comment[]
  }
  const kinds = new Set<number>()
  for (const token of [seller, buyer]) {
    const notices = (await call('POST /live/video/get/msg', paging, token)).rows as SystemNotice[]
    for (const { type, videoId: id, commentId, content, oldContent } of notices.filter((notice) => notice.content)) {
      kinds.add(type)
      const address = type < noticeKinds.momentLike ? 'POST /live/video/getComment' : 'POST /user/getEvaluate'
      const { data, rows } = await call(address, { ...paging, id, commentId }, token)
      const [thread] = (data ?? rows) as Comment[]
      const told = [thread!, ...(thread!.children ?? thread!.child ?? [])].find((comment) => comment.id === commentId)
      expect(told?.content ?? told?.info).toBe(content)
      if (oldContent) expect(thread!.content).toBe(oldContent)
    }
  }
  expect([...kinds].sort()).toEqual([noticeKinds.videoComment, noticeKinds.commentReply, noticeKinds.momentComment])
})
