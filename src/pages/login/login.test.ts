import { expect, test, vi } from 'vitest'
import { getConnectionState } from '@/core/messageSocket'
import { readDeviceAccounts } from '@/core/session'
import { getStoreToken, getToken } from '@/core/tokens'
import { nav } from '@/kit/nav'
import { demoPassword, demoUser, smsCodes, users } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const codeOf = ({ platform }: Screen, phone: string) => platform.db(smsCodes).get(phone)!.code

async function typeCode(screen: Screen, phone: string) {
  await screen.see('验证码已发送')
  await screen.type('验证码', codeOf(screen, phone))
}

test('a password login asks for consent, saves both tokens and the account, and opens the home tab', async () => {
  const screen = await openPage('/pages/login/index', { as: null })
  await screen.tap('登录')
  expect(screen.toasts().at(-1)).toBe('请填写账号密码')

  await screen.type('请输入用户名', 'chenmo')
  await screen.type('请输入密码', demoPassword)
  await screen.tap('登录')
  await screen.see('请阅读并同意')
  expect(screen.sent.last('/user/login')).toBeUndefined()
  await screen.tap('同意')
  await screen.settle()

  expect(screen.route().path).toBe('/pages/index/index')
  expect(getToken()).toBeTruthy()
  expect(getStoreToken()).toBeDefined()
  expect(readDeviceAccounts()).toMatchObject([{ userName: 'chenmo' }])
})

test('reports a wrong password and keeps what was typed', async () => {
  const screen = await openPage('/pages/login/index', { as: null })
  await screen.type('请输入用户名', 'chenmo')
  await screen.type('请输入密码', 'not this one')
  await screen.tap('我已阅读并同意')
  await screen.tap('登录')
  await screen.see('用户名或密码错误')
  // The loading mask does not block the Enter key.
  const form = screen.query('form')!
  for (let press = 0; press < 2; press++) form.dispatchEvent(new Event('submit', { cancelable: true }))
  await screen.settle()
  expect(screen.sent.to('/user/login')).toHaveLength(2)
  expect(screen.query<HTMLInputElement>('input[type=password]')?.value).toBe('not this one')
  expect(getToken()).toBeFalsy()
})

test('keeps the user signed in if their record fails to load, and loads it on a later page', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage('/pages/index/index', { as: null })
  nav.push('/pages/login/index')
  await screen.type('请输入用户名', 'chenmo')
  await screen.type('请输入密码', demoPassword)
  await screen.tap('我已阅读并同意')
  screen.fail('/user/getInfo', { once: true })
  await screen.tap('登录')
  await screen.tap('返回')
  nav.push('/pagesA/mine/integralSend')
  await screen.see('13800000002')
  await vi.waitFor(() => expect(getConnectionState()).toBe('up'))
})

test('stays covered by the loading mask if the user goes back during a slow login', async () => {
  const screen = await openPage('/pages/index/index', { as: null })
  nav.push('/pages/login/index')
  await screen.type('请输入用户名', 'chenmo')
  await screen.type('请输入密码', demoPassword)
  await screen.tap('我已阅读并同意')
  const answer = screen.hold('/user/login')
  await screen.tap('登录')
  nav.pressBack()
  await vi.waitFor(() => expect(document.body.textContent).toContain('登录中'))
  await answer()
  expect(document.body.textContent).not.toContain('登录中')
})

test('signs in with an SMS code, and stays on the page after a wrong one', async () => {
  const phone = '13800000002'
  const screen = await openPage(`/pages/login/fillCode?type=login&phoneNumber=${phone}`, { as: null })
  await screen.see('138****0002')
  await screen.see('验证码已发送')
  await screen.type('验证码', codeOf(screen, phone) === '000000' ? '111111' : '000000')
  await screen.settle()
  expect(screen.route().path).toBe('/pages/login/fillCode')
  await screen.type('验证码', codeOf(screen, phone))
  await screen.settle()
  expect(screen.route().path).toBe('/pages/index/index')
})

test('accepts a code that was sent before the phone closed the app', async () => {
  const phone = '13800000002'
  const url = `/pages/login/fillCode?type=login&phoneNumber=${phone}`
  const platform = createPlatform()
  const code = codeOf(await openPage(url, { as: null, platform }), phone)
  const kept = { ...localStorage }
  const screen = await openPage(url, { as: null, platform, before: () => void Object.assign(localStorage, kept) })
  await screen.type('验证码', code)
  expect(screen.route().path).toBe('/pages/index/index')
})

test('creates an account for a new phone number, and uses it again at the next login', async () => {
  const phone = '13912345678'
  const platform = createPlatform()
  for (const signIn of [1, 2]) {
    const screen = await openPage(`/pages/login/fillCode?type=login&phoneNumber=${phone}`, { as: null, platform })
    await screen.see('验证码已发送')
    await screen.type('验证码', codeOf(screen, phone))
    await screen.settle()
    expect([signIn, screen.route().path, platform.db(users).count({ phone })]).toEqual([signIn, '/pages/index/index', 1])
  }
})

test('a registration keeps the password out of the URL and creates the account', async () => {
  const phone = '13912345678'
  const screen = await openPage('/pages/login/register', { as: null })
  await screen.tap('下一步')
  expect(screen.toasts()).toEqual(['请输入用户名'])
  await screen.type('请输入用户名', '新来的 & 客人')
  await screen.type('请输入密码(不少于6位)', 'secret66')
  await screen.type('请输入手机号', '+86 139 1234 5678')
  await screen.type('请输入推荐人ID（非必填）', '100001')
  await screen.tap('下一步')
  await screen.see('我们将发送短信')
  await screen.tap('确定')
  expect(location.href).not.toContain('secret66')
  await typeCode(screen, phone)
  await screen.see('注册成功')
  expect(screen.route().path).toBe('/pages/login/index')
  expect(screen.platform.db(users).find({ phone })).toMatchObject({ userName: '新来的 & 客人', inviterId: demoUser.seller })
  // The login form is filled in and only needs a tap.
  expect(screen.queryAll<HTMLInputElement>('.is-top .login-field input').map(({ value }) => value)).toEqual(['新来的 & 客人', 'secret66'])
  // The registration form is still below the login page.
  await screen.tap('返回')
  expect(screen.route().path).toBe('/pages/index/index')
})

test('Enter moves on to the next empty field', async () => {
  const screen = await openPage('/pages/login/index', { as: null })
  const [name, password] = screen.queryAll('.login-field input')
  const press = new KeyboardEvent('keydown', { key: 'Enter', cancelable: true })
  name!.dispatchEvent(press)
  expect(document.activeElement).toBe(password)
  expect(press.defaultPrevented).toBe(true)
})

test('sets a new password after an SMS code', async () => {
  const phone = '13800000003'
  const screen = await openPage('/pages/login/forgot', { as: null })
  await screen.type('请输入手机号', phone)
  await screen.tap('下一步')
  await screen.tap('一键验证')
  await typeCode(screen, phone)
  await screen.see('输入新密码')
  const [first, second] = screen.queryAll<HTMLInputElement>('input')
  const fill = async (field: HTMLInputElement | undefined, text: string) => {
    field!.value = text
    field!.dispatchEvent(new Event('input'))
    await screen.settle()
  }
  await fill(first, 'newpass1')
  await fill(second, 'newpass2')
  await screen.tap('确认')
  expect(screen.toasts().at(-1)).toBe('请保证两次密码填写一致')
  await fill(second, 'newpass1')
  await screen.tap('确认')
  await screen.see('密码修改成功')
})

test('uses the bound phone number for a password change, whatever the URL says', async () => {
  const screen = await openPage('/pages/login/forgotCheckPhoneNumber?type=edit&phoneNumber=13912345678')
  await screen.see('13800000002')
})

test('a WeChat account without a phone number has to bind one first', async () => {
  const phone = '13800000002'
  const screen = await openPage('/pages/login/index', { as: null })
  await screen.tap('微信登录')
  await screen.tap('同意')
  await screen.tap('微信账号一')
  await screen.see('用户您需要绑定手机号')
  await screen.gone('新用户注册')
  await screen.type('请输入手机号', phone)
  await screen.tap('我已阅读并同意')
  await screen.tap('获取验证码')
  await typeCode(screen, phone)
  await screen.settle()
  expect(screen.route().path).toBe('/pages/index/index')
})

test('a WeChat login asks for consent each time, and says why it failed', async () => {
  const screen = await openPage('/pages/login/index', { as: null })
  await screen.tap('我已阅读并同意')
  await screen.tap('微信登录')
  await screen.tap('同意')
  await screen.tap('取消')
  expect(screen.toasts()).toEqual(['获取微信用户信息失败,请重试!用户取消'])
})

test('shows an error even if the server gives no reason', async () => {
  const screen = await openPage('/pages/login/fillCode?type=login&phoneNumber=13800000002', { as: null })
  screen.reply('/user/phoneLogin', { code: 403 })
  await typeCode(screen, '13800000002')
  await screen.see('操作失败，请稍后重试')
})

test('tells users who want to delete their account whom to ask, and then offers to log out', async () => {
  const screen = await openPage('/pagesA/mine/accountSet')
  await screen.tap('注销用户')
  await screen.see('“官方客服”')
  await screen.tap('退出登录', { near: '“官方客服”' })
  expect(screen.route().path).toBe('/pages/login/index')
  expect(getToken()).toBeFalsy()
})

test('the account settings log out on this device', async () => {
  const screen = await openPage('/pagesA/mine/accountSet')
  await screen.see('用户名：chenmo')
  await screen.tap('退出登录')
  await screen.settle()
  expect(screen.route().path).toBe('/pages/login/index')
  expect(getToken()).toBeFalsy()
})
