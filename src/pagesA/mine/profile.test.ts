import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { demoUser } from '~platform/domains/people/records'
import { openPage, type Screen } from '~test/page'
import { shortenName } from './parts/profile/businessCard'
import { countPagesToProfile } from './parts/profile/profileDraft'

const PROFILE = '/pagesA/mine/myInformation'
const moment = (id: number, more: object = {}) => ({
  id, userId: 2, avatar: '', nickName: '陈默', userName: '陈默', text: `动态${id}`, createTime: '2026-05-01 08:00:00',
  isPraise: 0, praiseNumber: 0, evaluateNumber: 0, info: JSON.stringify({ text: '', pic: ['/a.png', '/b.png'], video: '' }), ...more,
}) // prettier-ignore
const rows = (list: object[], total = list.length) => ({ code: 200, rows: list, total })

test('a deleted moment stays away when its tab is reopened, and a refused deletion keeps it', async () => {
  const screen = await openPage(`${PROFILE}?showParams=1`)
  await screen.see('给自己的备忘')
  screen.reply('DELETE /user/moment/delMoments/*', { code: 900, msg: '请稍后' }, { once: true })
  await screen.tap('删除', { near: '给自己的备忘' })
  expect(screen.toasts()).toEqual(['请稍后'])
  await screen.tap('删除', { near: '给自己的备忘' })
  expect(screen.toasts().at(-1)).toBe('删除成功')
  await screen.tap('作品')
  await screen.tap('动态')
  expect(screen.text()).not.toContain('给自己的备忘')
  expect(screen.text()).toContain('第一次登顶')
})

test('a failed page of moments can be retried, and only an empty page ends the list', async () => {
  const pages: Record<number, object[]> = { 1: [moment(1)], 2: [moment(2)] }
  let isDown = true
  const screen = await openPage(`${PROFILE}?showParams=1`, {
    before: ({ reply }) =>
      reply('/user/getMoments', ({ body }) => (body.pageNum === 2 && isDown ? { code: 500, msg: '忙' } : rows(pages[body.pageNum] ?? []))),
  })
  await screen.scrollToEnd()
  isDown = false
  await screen.tap('加载失败，点击重试')
  await screen.scrollToEnd()
  await screen.see('动态2')
  await screen.scrollToEnd()
  expect(screen.sent.to('/user/getMoments').map(({ body }) => body.pageNum)).toEqual([1, 2, 2, 3])
  expect(screen.sent.last('/user/getMoments')?.body).toEqual({ pageNum: 3, pageSize: 12 })
})

test.each([
  ['粉丝', 'listFans_listFollow', { curTabId: '1', followNum: '21', fansNum: '32' }],
  ['关注', 'listFans_listFollow', { curTabId: '0', followNum: '21', fansNum: '32' }],
  ['黑名单', 'listBlock', {}],
])('the profile shows the number of %s, and opens their list', async (label, page, query) => {
  const user = { userId: 2, userName: 'chenmo', nickName: '陈默', praise: 43, fans: 32, follow: 21, blockNum: 10 }
  const screen = await openPage(PROFILE, { before: ({ reply }) => reply('/user/getInfo', { code: 200, data: user }) })
  await screen.see(/43\s*点赞\s*32\s*粉丝\s*21\s*关注\s*10\s*黑名单/)
  await screen.tap(label)
  expect(screen.route()).toMatchObject({ path: `/pagesA/otherMainPage/${page}`, query })
})

test('the follow button can be reloaded after a failure', async () => {
  const screen = await openPage(`${PROFILE}?id=1`, { before: ({ fail }) => fail('/user/fans/isFans/1', { once: true }) })
  expect([screen.button('关注'), screen.button('已关注')]).toEqual([undefined, undefined])
  await screen.tap('点击重试')
  await screen.tap('已关注')
  expect(screen.toasts().at(-1)).toBe('取消关注')
  expect(screen.button('点击重试')).toBeUndefined()
})

test("opens the user's videos, window goods and pictures from their lists", async () => {
  const screen = await openPage(PROFILE, {
    before: ({ reply }) => {
      reply('/live/video/myLike/list', ({ body }) =>
        rows(body.pageNum === 1 ? [{ id: 31, title: '夜骑', likeNum: 1, posterUrl: '', videoUrl: '/a.mp4' }] : [], 40),
      )
      reply('/product/showcase/mine/1/8', rows([{ id: 90, prodId: 7, userId: 5, prodName: '苹果', pic: '', price: 3, soldNum: 2 }]))
      reply('/product/showcase/mine/2/8', rows([]))
      reply('/user/getMoments', ({ body }) => rows(body.pageNum === 1 ? [moment(1)] : []))
    },
  })
  await screen.tap('喜欢')
  await screen.tap('夜骑')
  expect(screen.route()).toEqual({
    path: '/pagesA/live/shortVideoDetailPage/index',
    query: { pageNum: '1', pageSize: '40', type: '4', shortVideoId: '31' },
  })
  await screen.back()

  await screen.tap('橱窗')
  await screen.tap('价格')
  await screen.tap('销量')
  expect(screen.sent.last('/product/showcase/mine/1/8')?.body).toEqual({ prodName: '', priceSort: 'asc', soldNumSort: 'desc' })
  await screen.tap('苹果')
  expect(screen.route()).toEqual({ path: '/pages/commodity/index', query: { ids: '7', showcaseId: '5' } })
  await screen.back()

  await screen.tap('动态')
  await screen.tap('图片2')
  expect(document.querySelectorAll('img[src="/a.png"]')).toHaveLength(1)
})

test('a video opens in its own list, even if the previous tab loads late', async () => {
  const screen = await openPage('/pagesA/mine/myInformation')
  const arrive = screen.hold('/live/video/myCollect/list', { code: 200, rows: [], total: 77 })
  await screen.tap('收藏')
  await screen.tap('喜欢')
  const liked = screen.queryAll('.tile')
  await arrive()
  await screen.tap(liked[0]!)
  expect(screen.route().query).toMatchObject({ type: '4', pageSize: String(liked.length) })
})

const picture = (name: string) => new File(['x'], name, { type: 'image/png' })
test('opens the form with all pictures, but not if one of the uploads fails', async () => {
  const screen = await openPage(`${PROFILE}?showParams=1`)
  let count = 0
  let isBroken = true
  screen.reply('/file/upload', () =>
    ++count === 2 && isBroken ? { code: 500, msg: '太大' } : { code: 200, data: { url: `/${count}.png` } },
  )
  const choose = async () => {
    await screen.tap('发布动态')
    await screen.tap('照片')
    await screen.pick(picture('a.png'), picture('b.png'), picture('c.png'))
  }
  await choose()
  expect(screen.toasts()).toContain('太大')
  expect(screen.route().path).toBe(PROFILE)
  isBroken = false
  await choose()
  expect(screen.route()).toEqual({ path: '/pagesA/mine/releaseStatus', query: { urlList: '/4.png,/5.png,/6.png', typeFlag: 'picture' } })
})

test('going back during a slow upload unblocks the app, and the form does not open later', async () => {
  const screen = await openPage('/pagesA/mine/receivAddress')
  nav.push(PROFILE, { showParams: 1 })
  await screen.tap('发布动态')
  await screen.tap('照片')
  const arrive = screen.hold('/file/upload', { code: 200, data: { url: '/1.png' } })
  await screen.pick(picture('a.png'))
  const cover = () => document.querySelector('.kit-loading')
  expect(cover()).not.toBeNull()
  nav.back()
  await screen.settle()
  expect(cover()).toBeNull()
  await arrive()
  expect(screen.route().path).toBe('/pagesA/mine/receivAddress')
})

async function edit(screen: Screen, row: string, placeholder: string, text: string) {
  await screen.tap(row)
  await screen.type(placeholder, text)
  await screen.tap('保存')
}

test('collects all edits in one draft, sends them together, and returns to the profile', async () => {
  vi.useFakeTimers()
  const screen = await openPage(PROFILE, {
    before: ({ reply }) =>
      reply('/user/getInfo', { code: 200, data: { userId: 2, userName: 'chenmo', nickName: '陈默', remark: null, sex: '', inviterId: 0 } }),
  })
  await screen.tap('编辑资料')
  await screen.tap('个性签名')
  expect(screen.route().query).toEqual({ name: 'remark', value: '' })
  expect(screen.text()).toContain('0/100')
  await screen.type('点击填写个人签名', 'a=1&b=2')
  await screen.tap('保存')
  await screen.tap('个性签名')
  await screen.type('点击填写个人签名', '不要了')
  await screen.tap('取消')
  expect(screen.route().path).toBe('/pagesA/mine/editorPage/myEditor')
  await edit(screen, '用户名', '请输入名字', '陈@默')
  expect(screen.toasts()).toEqual(['请设置2-24个字符,不包括@<>/等无效字符哦'])
  await screen.type('请输入名字', '陈小默')
  await screen.tap('保存')
  await screen.tap('性别')
  await screen.tap('女')
  expect(screen.text()).toContain('女')

  screen.reply('/user/update', { code: 900, msg: '请稍后' }, { once: true })
  await screen.tap('确定')
  expect(screen.route().path).toBe('/pagesA/mine/editorPage/myEditor')
  await screen.tap('确定')
  expect(screen.sent.last('/user/update')?.body).toMatchObject({ userName: '陈小默', nickName: '陈默', remark: 'a=1&b=2', sex: '1' })
  await screen.wait(1000)
  expect(nav.pages().map(({ path }) => path)).toEqual([PROFILE])
  expect(globalStore.editorParams).toBeFalsy()

  await screen.tap('编辑资料')
  await screen.tap('性别')
  await screen.tap('男')
  await screen.back()
  await screen.tap('离开')
  expect(nav.pages().map(({ path }) => path)).toEqual([PROFILE])
  expect(screen.sent.to('/user/update')).toHaveLength(2)
})

test('a profile that is saved after the user has left the editor shows the new picture', async () => {
  const screen = await openPage(PROFILE)
  await screen.tap('编辑资料')
  await screen.tap('更换头像')
  screen.reply('/file/upload', { code: 200, data: { url: '/new.png' } })
  await screen.tap('上传新头像')
  await screen.pick(picture('a.png'))
  await screen.tap('关闭')
  const arrive = screen.hold('/user/update')
  await screen.tap('确定')
  await screen.back()
  await screen.back()
  expect(screen.route().path).toBe(PROFILE)
  vi.useFakeTimers()
  await arrive()
  await screen.wait(1000)
  expect(screen.query('img[src="/new.png"]')).not.toBeNull()
})

test.each([
  [['/pages/mine/index', PROFILE, '/e', '/pagesA/mine/editorPage/myEditor'], 2],
  [['/pagesA/mine/editorPage/myEditor', '/d', '/pagesA/mine/editorPage/myEditor'], 3],
])('from %j, leaving the editors closes %d pages', (paths, count) => expect(countPagesToProfile(paths)).toBe(count))

test('the business card waits until the user is known, and then loads by itself', async () => {
  const screen = await openPage('/pagesA/mine/myCard', { before: ({ fail }) => fail('/user/getInfo') })
  expect(screen.sent.to('/user/qrcode')).toEqual([])
  screen.reply('/user/getInfo', (_, askPlatform) => askPlatform())
  nav.retry()
  await screen.settle()
  expect(screen.sent.last('/user/qrcode')?.body).toEqual({ sort: 'user', id: demoUser.buyer })
})

test.each([
  ['小默', 20, '小默'],
  ['陈小默', 5, '陈小...'],
  ['陈小默', 1, '陈...'],
  ['陈', 1, '陈'],
])('the name %s, with room for %d characters, is shown as %s', (name, limit, shown) =>
  expect(shortenName(name, limit, (text) => text.length)).toBe(shown),
)
