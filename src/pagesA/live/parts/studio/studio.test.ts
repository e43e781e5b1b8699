import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { CoHostRecord } from '@/api/liveCoHosts'
import type { LiveFrame } from '@/api/liveFrames'
import { bus } from '@/kit/bus'
import type { LivePusherListener, LivePusherSettings } from '@/kit/native'
import type { PermissionAnswer } from '@/kit/device'
import { storage } from '@/kit/storage'
import { createPlatform, type Platform } from '~platform/index'
import { liveRooms } from '~platform/domains/live/records/liveRooms'
import { coHosts } from '~platform/domains/live/records/roomActivity'
import { windowGoods } from '~platform/domains/live/records/windows'
import { contentTypes } from '~platform/domains/live/rooms/contentTypes'
import { products } from '~platform/domains/mall/records/goods'
import { demoUser } from '~platform/domains/people/records'
import { signIn, testCaller } from '~platform/testCaller'
import { makePicture, setDevicePosition } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { deadButtons } from '~test/visibleText'

const PAGE = '/pagesA/live/publish/publish?mode=live'

/** A fake camera. `takeCalls()` returns the calls since it was last used. */
const camera = {
  calls: [] as string[],
  settings: {} as Partial<LivePusherSettings>,
  tell: (() => {}) as LivePusherListener,
  refusal: '',
  takeCalls: () => camera.calls.splice(0),
}
beforeEach(() => {
  Object.assign(camera, { calls: [], refusal: '' })
  const record = (order: string) => () => void camera.calls.push(order)
  window.orvaneShell = {
    permissionState: async () => 'granted',
    openLivePusher(_, settings, tell) {
      Object.assign(camera, { settings: { ...settings }, tell })
      return {
        update: (changes) => Object.assign(camera.settings, changes),
        startPreview: async () => {},
        async start(pushUrl) {
          if (camera.refusal) throw new Error(camera.refusal)
          camera.calls.push(`start ${pushUrl}`)
          return true
        },
        pause: record('pause'),
        resume: record('resume'),
        stop: record('stop'),
        release: record('release'),
      }
    },
  }
})
afterEach(() => {
  delete window.orvaneShell
})

const latestRoom = ({ platform }: Screen) => platform.db(liveRooms).list({ userId: demoUser.seller }).at(-1)!

/** A live stream that the seller has not ended, so the page offers to continue it. */
async function openRoom(goods: number[] = []) {
  const platform = createPlatform()
  const call = testCaller(platform)
  const seller = await signIn(platform, '13800000001')
  const data = goods.map((prodId) => ({ prodId, businessId: 1 }))
  const room = (await call('POST /live/addLive', { liveTitle: '试播', liveClassId: 1, liveCover: '/c.png', data }, seller)).data
  await call('POST /live/startLive', { id: room.id }, seller)
  return { platform, call, room: room as { id: number; pushUrl: string } }
}
async function continueStream(platform: Platform) {
  const screen = await openPage(PAGE, { as: 'seller', platform })
  await screen.see('您有未关播直播间，是否继续直播？')
  await screen.tap('继续直播')
  await screen.see('直播中 00:00:0')
  return screen
}

/** Enters the room as somebody, and collects the frames they receive. */
async function enter(platform: Platform, liveId: number, phone = '13800000002') {
  const token = await signIn(platform, phone)
  const frames: LiveFrame[] = []
  const connection = platform.connect({ send: (text) => frames.push(JSON.parse(text)), close: () => {} })
  const send = (kind: keyof typeof contentTypes, content: object) =>
    connection.onMessage(JSON.stringify({ msgType: 4, contentType: contentTypes[kind], content }))
  connection.onMessage(JSON.stringify({ token, senderType: 1 }))
  send('EnterRoom', { liveId })
  const last = (kind: keyof typeof contentTypes) => frames.findLast(({ contentType }) => contentType === contentTypes[kind])
  return { token, send, last, clear: () => void frames.splice(0) }
}

test('a live stream needs a title, a class and a cover, and two taps create one room', async () => {
  setDevicePosition()
  const screen = await openPage(PAGE, { as: 'seller' })
  const [goods] = screen.platform.db(products).list({ status: 1 })
  storage.set('liveShowcaseList', [{ prodId: goods!.id, businessId: 1 }])
  const start = () => screen.tap('开始视频直播')
  await start()
  await screen.tap('请输入直播标题')
  await screen.type('请输入标题', ' 周末好物 ')
  await screen.tap('确定')
  await start()
  await screen.tap('选择直播类型')
  await screen.tap('旅行')
  await start()
  expect(screen.toasts()).toEqual(['请输入直播标题', '请选择直播类型', '请上传直播封面'])
  await screen.tap('上传封面')
  await screen.pick(makePicture('cover'))
  await screen.see('更换封面')
  await screen.tap('开启位置')
  await screen.tap('显示位置')
  await screen.tap('杭州市')
  await screen.tap('隐藏位置')
  await screen.see('开启位置')
  await screen.tap('商品')
  expect(screen.route().path).toBe('/pagesA/live/shopwindow/detail')
  await screen.back()
  expect(screen.sent.to('/live/addLive')).toEqual([])

  screen.reply('/live/startLive', { code: 500, msg: '服务器繁忙' }, { once: true })
  await Promise.all([start(), start()])
  expect(storage.get('liveShowcaseList')).toBeUndefined()
  // The room that failed to start has already taken the goods from storage. The next one still gets them.
  await start()
  await screen.see('直播中 00:00:0')
  const bodies = screen.sent.to('/live/addLive').map(({ body }) => body)
  expect(bodies).toHaveLength(2)
  expect(bodies[1]).toEqual(bodies[0])
  expect(bodies[0]).toEqual({
    liveTitle: '周末好物',
    liveClassId: 2,
    liveStatus: '0',
    liveCover: expect.stringContaining('/'),
    prodIds: '',
    in_top: '',
    canBackPlay: 0,
    data: [{ prodId: goods!.id, businessId: 1 }],
  })
  expect(latestRoom(screen)).toMatchObject({ liveStatus: 1, liveTitle: '周末好物', liveCover: bodies[0].liveCover })
  expect(camera.settings.waitingImage).toBe(bodies[0].liveCover)
})

/** Enters all that a live stream needs. */
async function fillIn(screen: Screen) {
  await screen.tap('请输入直播标题')
  await screen.type('请输入标题', '周末好物')
  await screen.tap('确定')
  await screen.tap('选择直播类型')
  await screen.tap('旅行')
  await screen.tap('上传封面')
  await screen.pick(makePicture('cover'))
  await screen.see('更换封面')
}

test('goods that are removed after a failed start stay removed', async () => {
  setDevicePosition()
  const screen = await openPage(PAGE, { as: 'seller' })
  storage.set('liveShowcaseList', [{ prodId: 1, businessId: 1 }])
  await fillIn(screen)
  screen.reply('/live/addLive', { code: 500, msg: '标题含有违规内容' }, { once: true })
  await screen.tap('开始视频直播')
  storage.set('liveShowcaseList', [])
  await screen.tap('开始视频直播')
  await screen.see('直播中 00:00:0')
  expect(screen.sent.to('/live/addLive').map(({ body }) => body.data)).toEqual([[{ prodId: 1, businessId: 1 }], []])
})

test('goods that were taken down or lost their commission after they were chosen do not stop a live stream', async () => {
  setDevicePosition()
  const screen = await openPage(PAGE, { as: 'seller' })
  const { platform } = screen
  const [gone, sold] = platform.db(products).list({ status: 1 })
  const unpaid = platform.db(products).find(({ status, terms }) => status === 1 && !!terms)
  const items = [gone!, unpaid!, sold!].map(({ id, shopId }) => ({ prodId: id, businessId: shopId }))
  storage.set('liveShowcaseList', items)
  gone!.status = 0
  unpaid!.terms!.liveRatio = 0
  await fillIn(screen)
  await screen.tap('开始视频直播')
  await screen.see('直播中 00:00:0')
  expect(platform.db(windowGoods).list({ liveId: latestRoom(screen).id })).toMatchObject([{ prodId: sold!.id }])
})

test.each([
  ['0', '申请直播权限', 'index'],
  ['1', '直播申请审核中', 'result'],
  ['3', '直播申请拒绝', 'result'],
])('permission status %s makes the button say %s, and is checked again on return', async (status, text, page) => {
  const screen = await openPage(PAGE, {
    as: 'seller',
    before: ({ reply }) => reply('/live/user/auth', { code: 200, data: { status } }, { once: true }),
  })
  await screen.tap(text)
  expect(screen.route().path).toBe(`/pagesA/live/applyLivePermission/${page}`)
  await screen.back()
  await screen.see('开始视频直播')
})

test('an open live stream can be continued, paused and ended, and survives a lost connection', async () => {
  vi.useFakeTimers()
  const { platform, room } = await openRoom()
  const screen = await continueStream(platform)
  expect(camera.takeCalls()).toEqual([`start ws://${location.host}${room.pushUrl}`])

  await screen.tap('更多')
  screen.reply('/live/status/modify', { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap('暂停直播')
  expect([camera.takeCalls(), latestRoom(screen).liveStatus]).toEqual([[], 1])
  await screen.tap('暂停直播')
  await screen.see('暂停中 00:00:0')
  expect([camera.takeCalls(), latestRoom(screen).liveStatus]).toEqual([['pause'], 2])
  // The pause must not count towards the duration.
  await screen.wait(60_000)

  // The phone switches from Wi-Fi to mobile data.
  bus.emit('netWorkStatusChange', true)
  await screen.settle()
  expect(screen.text()).not.toContain('您有未关播直播间')
  for (const connected of [false, true, false, true]) {
    bus.emit('netWorkStatusChange', connected)
    await screen.settle()
    if (!connected) expect(screen.text()).toContain('网络中断，直播暂停')
  }
  expect(camera.takeCalls()).toEqual(['stop', 'stop'])
  expect(screen.text().match(/您有未关播直播间/g)).toHaveLength(1)
  await screen.tap('继续直播')
  // Continuing also ends the pause.
  await screen.see('直播中 00:00:0')
  expect([camera.takeCalls(), latestRoom(screen).liveStatus]).toEqual([[`start ws://${location.host}${room.pushUrl}`], 1])
  await screen.wait(1000)
  expect(screen.text()).toContain('直播中 00:00:0')

  await screen.back()
  await screen.tap('结束直播')
  await screen.see('是否确认结束直播，离开直播间？')
  await screen.tap(screen.button('结束直播')!)
  expect(screen.route()).toMatchObject({ path: '/pagesA/live/publish/liveEndData', query: { liveId: String(room.id) } })
  expect([camera.takeCalls(), latestRoom(screen).liveStatus]).toEqual([['stop', 'release'], 3])
})

test('the camera stays off if the streamer leaves before answering the question for permission', async () => {
  let grant = (_: PermissionAnswer) => {}
  const shell = window.orvaneShell!
  const open = shell.openLivePusher!
  shell.permissionState = () => new Promise((resolve) => (grant = resolve))
  shell.openLivePusher = (...args) => ({ ...open(...args), startPreview: async () => void camera.calls.push('preview') })
  const screen = await openPage(PAGE, { as: 'seller' })
  await screen.see('请输入直播标题')
  await screen.back()
  shell.permissionState = async () => 'granted'
  grant('granted')
  await screen.settle()
  expect(camera.calls).toEqual(['release'])
})

test('who leaves while the live stream is starting does not go on air', async () => {
  const { platform } = await openRoom()
  const screen = await openPage(PAGE, { as: 'seller', platform })
  await screen.see('您有未关播直播间，是否继续直播？')
  const arrive = screen.hold('/live/startLive')
  await screen.tap('继续直播')
  await screen.back()
  await arrive()
  expect(camera.calls).toEqual(['release'])
  expect(screen.toasts()).toEqual([])
})

test('a live stream that ends late does not replace the page to which the streamer has gone back', async () => {
  const { platform } = await openRoom()
  const screen = await openPage(PAGE, { as: 'seller', platform })
  await screen.see('您有未关播直播间，是否继续直播？')
  const arrive = screen.hold('/live/closeLive')
  await screen.tap('结束直播')
  await screen.back()
  const { path } = screen.route()
  await arrive()
  expect(screen.route().path).toBe(path)
  expect(screen.toasts()).toEqual(['直播已结束'])
})

test("reports a stream that can't start or breaks off, and the streamer can continue", async () => {
  const { platform } = await openRoom()
  camera.refusal = '直播连接超时，请检查网络后重试'
  const screen = await openPage(PAGE, { as: 'seller', platform })
  await screen.tap('继续直播')
  expect(screen.toasts()).toEqual([camera.refusal])
  camera.refusal = ''
  await screen.tap('继续直播')
  await screen.see('直播中 00:00:0')
  camera.tell('connecting')
  await screen.see('正在重新连接…')
  camera.tell('failed', '摄像头已断开，请检查后重试')
  await screen.see('您有未关播直播间')
  expect(screen.toasts().at(-1)).toBe('摄像头已断开，请检查后重试')
  // The back key leaves the page, and the live stream stays open.
  await screen.back()
  expect([screen.route().path === '/pagesA/live/publish/publish', latestRoom(screen).liveStatus]).toEqual([false, 1])
})

test.each([false, true])(
  'shows the result of a live stream that was ended on another phone; the server still returns it: %s',
  async (isReturned) => {
    const { platform, call, room } = await openRoom()
    const screen = await openPage(PAGE, { as: 'seller', platform })
    await screen.see('您有未关播直播间')
    await call('POST /live/closeLive', {}, await signIn(platform, '13800000001'))
    if (isReturned) screen.reply('/live/getMyLiveRoom', { code: 200, data: { id: room.id, liveStatus: 3 } })
    await screen.tap('继续直播')
    await vi.waitFor(() =>
      expect(screen.route()).toMatchObject({ path: '/pagesA/live/publish/liveEndData', query: { liveId: String(room.id) } }),
    )
  },
)

test('a live stream that the streamer continues on another phone is left alone by the first one', async () => {
  const { platform } = await openRoom()
  const screen = await continueStream(platform)
  camera.tell('replaced', '直播已在其他设备上继续')
  await screen.settle()
  expect([screen.toasts().at(-1), screen.text()]).toEqual(['直播已在其他设备上继续', expect.not.stringContaining('结束直播')])
  expect([screen.route().path, latestRoom(screen).liveStatus]).toEqual(['/pages/index/index', 1])
})

test('explains refused permissions one by one, starting with those that can still be requested', async () => {
  const openAppSettings = vi.fn(async () => {})
  const answers = { camera: 'blocked', microphone: 'denied', album: 'granted' } as Record<string, PermissionAnswer>
  Object.assign(window.orvaneShell!, { openAppSettings, requestPermission: async (permission: string) => answers[permission] })
  const screen = await openPage('/pagesA/live/publish/publish', { as: 'buyer' })
  await screen.see('你还没有开启录音权限，开启后即可拍照或录像')
  expect(screen.text()).not.toContain('开启相机权限')
  await screen.tap('以后再说')
  await screen.see('你还没有开启相机权限，开启后即可拍照或录像')
  expect(openAppSettings).not.toHaveBeenCalled()
  await screen.tap('继续')
  await screen.gone('开启相机权限')
  expect(openAppSettings).toHaveBeenCalledOnce()
  // A tap only asks for the permission it needs.
  answers.album = 'blocked'
  await screen.tap('点击上传视频')
  await screen.see('你还没有开启读取存储权限，开启后即可选择本地视频文件上传')
})

test('the back key closes the open sheets in a fixed order', async () => {
  const { platform, room } = await openRoom()
  const screen = await continueStream(platform)
  await screen.tap('更多')
  await screen.tap('分享')
  await screen.see('分享给朋友')
  expect(deadButtons()).toEqual([])
  await screen.back()
  await screen.gone('基础功能')
  expect(screen.text()).toContain('分享给朋友')
  await screen.tap('复制链接')
  expect(screen.sent.last('/user/clipboard/encrpt')!.body).toMatchObject({ sort: 'live', id: room.id })
  await screen.back()
  await screen.gone('分享给朋友')
  expect(screen.text()).toContain('直播中')
})

test('applies picture settings to the running stream, and a reset keeps camera and clarity', async () => {
  const { platform } = await openRoom()
  const screen = await continueStream(platform)
  expect(camera.settings).toMatchObject({ frontCamera: true, quality: 'FHD', filter: 'normal.png' })
  await screen.tap('更多')
  await screen.tap('翻转镜头')
  for (const [clarity, quality] of [
    ['超清', '3'],
    ['高清', '2'],
    ['标清', '1'],
  ] as const) {
    await screen.tap('清晰度')
    await screen.tap(clarity)
    expect(camera.settings.quality).toBe(quality)
  }
  await screen.tap('美化设置')
  await screen.tap('自然')
  for (const [tab, level] of [
    ['美颜', '3'],
    ['美白', '4'],
    ['红润', '5'],
  ] as const) {
    await screen.tap(screen.queryAll('[role=tab]').find(({ textContent }) => textContent!.trim() === tab)!)
    await screen.type(tab, level)
  }
  await screen.tap('滤镜')
  await screen.tap('白兰')
  const kept = { frontCamera: false, quality: '1' }
  expect(camera.settings).toMatchObject({ ...kept, beautyStyle: 1, beauty: 3, whiteness: 4, ruddiness: 5, filter: 'bailan.png' })
  await screen.tap('重置')
  expect(camera.settings).toMatchObject({ ...kept, beautyStyle: 0, beauty: 0, whiteness: 0, ruddiness: 0, filter: 'normal.png' })
})

test('pins goods for the viewers, and unpins them', async () => {
  const [first, second] = createPlatform().db(products).list({ status: 1 })
  const { platform, room } = await openRoom([first!.id, second!.id])
  const viewer = await enter(platform, room.id)
  // Pinned before the streamer left the page.
  ;(await enter(platform, room.id, '13800000001')).send('GoodsPin', { liveId: room.id, prodId: second!.id })
  const screen = await continueStream(platform)
  await screen.tap('商品')
  await screen.tap('取消置顶', { near: second!.prodName })
  await vi.waitFor(() => expect(viewer.last('GoodsUnpin')).toBeDefined())
  viewer.clear()
  await screen.see(`库存：${first!.skuList.reduce((sum, { actualStocks }) => sum + actualStocks, 0)}`)
  for (const { id, prodName, pic, price } of [first!, second!]) {
    await screen.tap('置顶', { near: prodName })
    await vi.waitFor(() =>
      expect(JSON.parse(viewer.last('GoodsPin')?.content as string)).toEqual({ liveId: room.id, prodId: id, pic, price }),
    )
  }
  expect(viewer.last('GoodsUnpin')).toBeUndefined()
  await screen.tap('取消置顶')
  await vi.waitFor(() => expect(viewer.last('GoodsUnpin')).toBeDefined())
  await screen.tap('添加/管理商品')
  expect(screen.route()).toEqual({ path: '/pagesA/live/shopwindow/detail', query: { liveId: String(room.id) } })
})

test('pinned goods that leave the live stream are no longer offered to the viewers', async () => {
  const [first, second] = createPlatform().db(products).list({ status: 1 })
  const { platform, room } = await openRoom([first!.id, second!.id])
  const viewer = await enter(platform, room.id)
  const screen = await continueStream(platform)
  await screen.tap('商品')
  await screen.tap('置顶', { near: first!.prodName })
  await vi.waitFor(() => expect(viewer.last('GoodsPin')).toBeDefined())
  await screen.tap('添加/管理商品')
  await screen.tap('小黄车')
  const remove = async (prodName: string) => {
    await screen.tap('选择', { near: prodName })
    await screen.tap('移出小黄车')
    await screen.gone(prodName)
  }
  viewer.clear()
  await remove(second!.prodName)
  expect(viewer.last('GoodsUnpin')).toBeUndefined()
  await remove(first!.prodName)
  await vi.waitFor(() => expect(viewer.last('GoodsUnpin')).toBeDefined())
})

test('a viewer without a nickname can be found and invited', async () => {
  const { platform } = await openRoom()
  const screen = await continueStream(platform)
  const viewers = [
    { userId: 8, nickName: null, userPic: null, avatar: '/static/logo.png?8' },
    { userId: 9, nickName: '周宁', userPic: '/static/logo.png?9', avatar: '' },
  ]
  screen.reply('/live/audience/list', { code: 200, data: { data: viewers } })
  await screen.tap('连麦')
  await screen.tap(screen.queryAll('[role=tab]')[1]!)
  await screen.see('周宁')
  for (const { avatar, userPic } of viewers) expect(screen.query(`img[src="${userPic ?? avatar}"]`)).toBeTruthy()
  await screen.type('请输入需要搜索的用户昵称或Orvane账号', '8')
  await screen.tap('邀请')
  expect(screen.sent.last('/live/inviteLiveMic')!.body.invitedUserId).toBe(8)
})

test('accepting an application removes nobody from the other list', async () => {
  const { platform, room, call } = await openRoom()
  const guest = await enter(platform, room.id)
  await call('POST /live/addLiveMic', { liveId: room.id }, guest.token)
  const screen = await continueStream(platform)
  const { id } = platform.db(coHosts).find({ liveId: room.id })!
  screen.reply('/live/audience/list', { code: 200, data: { data: [{ userId: id, nickName: '周宁' }] } })
  await screen.tap('连麦')
  const arrive = screen.hold('/live/liveMicChoose')
  await screen.tap('接受')
  await screen.tap(screen.queryAll('[role=tab]')[1]!)
  await screen.see('周宁')
  await arrive()
  expect(screen.text()).toContain('周宁')
})

test('a guest applies, joins the streamer, fills the screen and is disconnected', async () => {
  const { platform, room, call } = await openRoom()
  const [guest, other] = [await enter(platform, room.id), await enter(platform, room.id, '13800000003')]
  const screen = await continueStream(platform)
  await screen.see('2观看')
  await call('POST /live/addLiveMic', { liveId: room.id }, guest.token)
  await screen.see('申请连麦')
  await screen.tap('连麦')
  await screen.see(/陈默\s*1分钟内\s*接受/)
  await screen.tap('接受', { near: '陈默' })
  await screen.see('还没有人申请连麦')
  await screen.tap(screen.queryAll('[role=tab]')[1]!)
  await screen.tap('邀请')
  expect(screen.toasts()).toContain('连线邀请已发送')
  await vi.waitFor(() => expect(other.last('CoHostInvited')?.content).toMatchObject({ userId: demoUser.newcomer }))
  const { id: liveMicId } = other.last('CoHostInvited')!.content as CoHostRecord
  await call('POST /live/selfMicAck', { liveMicId, type: 0 }, other.token)
  await screen.see(/\S+ 拒绝连麦/)
  await screen.back()

  const seat = () => screen.query('[aria-label="陈默的画面"]')!
  await vi.waitFor(() => expect(seat()).toBeTruthy())
  expect(screen.text().match(/邀请连线/g)).toHaveLength(5)
  await screen.tap(seat())
  await screen.see('点击返回直播画面')
  const longPress = () => ['pointerdown', 'contextmenu'].forEach((type) => seat().dispatchEvent(new MouseEvent(type, { bubbles: true })))
  longPress()
  await screen.tap('查看资料')
  await screen.see(/陈默\s*\d+ 粉丝/)
  for (const closed of ['对 陈默', '粉丝']) {
    await screen.back()
    await screen.gone(closed)
  }
  longPress()
  await screen.see('对 陈默')
  await screen.tap('断开连接')
  expect(screen.toasts()).toContain('已断开与 陈默 的连麦')
  await screen.gone('点击返回直播画面')
  expect(platform.db(coHosts).count({ liveId: room.id, state: 'seated' })).toBe(0)
})

test("plays the first guest's sound on an iPhone, which only allows it for one video", async () => {
  onTestFinished(() => void vi.restoreAllMocks())
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  const { platform, room } = await openRoom()
  for (const { userId } of platform.db(coHosts).list({ state: 'seated' }).slice(0, 2))
    platform.db(coHosts).add({ liveId: room.id, userId, state: 'seated', createdAt: 0 })
  await continueStream(platform)
  const videos = () => [...document.querySelectorAll<HTMLVideoElement>('.seats video')]
  await vi.waitFor(() => expect(videos().map(({ muted }) => muted)).toEqual([false, true]))
})
