import { afterEach, expect, test } from 'vitest'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'

const FORM = '/pagesA/live/applyLivePermission/index'
const RESULT = '/pagesA/live/applyLivePermission/result'
const APPLY = '/live/user/auth/apply'

afterEach(() => {
  delete window.orvaneShell
})

async function addPaper(screen: Screen, side: string, name: string) {
  await screen.tap(side)
  await screen.tap('相册')
  await screen.pick(makePicture(name))
}

async function fillIn(screen: Screen, name: string) {
  await addPaper(screen, '上传正面', 'front')
  await addPaper(screen, '上传背面', 'back')
  await screen.type('姓名', name)
  await screen.type('身份证号', '330106199003070028')
  await screen.type('联系人手机号', '13800000002')
}

test('fills the form with a refused application, and sends it once on a double tap', async () => {
  const screen = await openPage(FORM)
  for (const message of ['请上传身份证正面照', '请上传身份证背面照']) {
    await screen.tap('提交')
    expect(screen.toasts().at(-1)).toBe(message)
    await addPaper(screen, message.includes('正面') ? '上传正面' : '上传背面', message)
  }
  const [front] = screen.sent.to('*/file/upload*')
  expect(front).toMatchObject({ body: { user: 'test' }, headers: { authorization: expect.stringContaining('Bearer ') } })
  await fillIn(screen, '拒绝先生')
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('请阅读并同意直播公约')
  await screen.tap('《直播公约》')
  expect(screen.route()).toEqual({ path: '/pagesA/mine/rules/detail', query: { title: '直播公约', url: 'liveConvention' } })
  await screen.back()
  await screen.tap('我已阅读并同意')
  await Promise.all([screen.tap('提交'), screen.tap('提交')])

  expect(screen.route().path).toBe(RESULT)
  expect(screen.sent.to(APPLY)).toHaveLength(1)
  const form = screen.sent.last(APPLY)!.body
  expect(form).toEqual({
    idCard1: expect.stringContaining('/'),
    idCard2: expect.stringContaining('/'),
    name: '拒绝先生',
    idNo: '330106199003070028',
    phone: '13800000002',
  })
  expect(form.idCard1).not.toBe(form.idCard2)
  await screen.see('申请认证审核中…')
  expect(screen.button('重新提交')).toBeUndefined()

  screen.platform.schedule.advance(7000)
  const later = await openPage(RESULT, { platform: screen.platform })
  await later.see('·直播认证审核失败，请重新提交信息。')
  await later.tap('重新提交')
  expect(later.route().path).toBe(FORM)
  await later.type('姓名', '陈默')
  await later.tap('我已阅读并同意')
  await later.tap('提交')
  expect(later.sent.last(APPLY)!.body).toEqual({ ...form, name: '陈默' })
})

test('shows whether the user may go live, and what was sent', async () => {
  expect((await openPage(RESULT)).text()).toContain('尚未申请直播权限')
  const screen = await openPage(RESULT, { as: 'seller' })
  expect(screen.text()).toMatch(/已获得直播权限\s*姓名\s*林夏\s*证件类型\s*身份证\s*证件号码\s*330106199003070028\s*手机号\s*13800000001/)
  expect(screen.button('重新提交')).toBeUndefined()
})

test('asks for access to the album on Android, and offers the settings after a refusal', async () => {
  const asked: string[] = []
  window.orvaneShell = {
    permissionState: async () => 'denied',
    requestPermission: async (permission) => {
      asked.push(permission)
      return 'denied'
    },
  }
  Object.defineProperty(navigator, 'userAgent', { value: 'Android', configurable: true })
  const screen = await openPage(FORM)
  await screen.tap('上传正面')
  await screen.tap('相册')
  await screen.see('开启读取相册权限')
  expect(asked).toEqual(['album'])
  await screen.tap('以后再说')
  expect(document.querySelector('input[type=file]')).toBeNull()
  delete (navigator as { userAgent?: string }).userAgent
})
