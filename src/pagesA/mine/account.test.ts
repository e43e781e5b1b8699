import { expect, test, vi } from 'vitest'
import { loadUser, readDeviceAccounts, saveDeviceAccount } from '@/core/session'
import { globalStore } from '@/core/store'
import { getStoreToken } from '@/core/tokens'
import { nav } from '@/kit/nav'
import { demoPassword, demoUser, smsCodes, users } from '~platform/domains/people/records'
import { signIn } from '~platform/testCaller'
import { openPage, type Screen } from '~test/page'

const codeOf = ({ platform }: Screen, phone: string) => platform.db(smsCodes).get(phone)?.code ?? ''
const userOf = ({ platform }: Screen, id = demoUser.buyer) => platform.db(users).get(id)!

test('switching accounts leaves no data behind, and logging out requires a new login', async () => {
  const screen = await openPage('/pagesA/mine/accountSet', {
    as: 'seller',
    // Someone else has signed in on this device before.
    before: ({ platform }) => void signIn(platform, '13800000002'),
  })
  saveDeviceAccount({ userId: demoUser.buyer, userName: 'chenmo', nickName: '陈默' })
  expect(getStoreToken()).toBeTruthy()
  await screen.tap('切换账号')
  await screen.tap('陈默')
  expect(screen.text()).toContain('账号切换中')
  await screen.see('账号已切换')
  expect(globalStore.user.userInfo.userName).toBe('chenmo')
  expect(getStoreToken()).toBe('')

  await screen.back()
  expect(screen.text()).toContain('用户名：chenmo')
  expect(screen.text()).not.toMatch(/linxia|林夏/)
  await screen.tap('退出登录')
  expect(screen.route().path).toBe('/pages/login/index')
  expect(readDeviceAccounts().map(({ userName }) => userName)).toEqual(['linxia'])
})

test('a refused switch keeps the current account', async () => {
  const screen = await openPage('/pagesA/mine/accountHandoff')
  saveDeviceAccount({ userId: demoUser.newcomer, nickName: '新来的朋友' })
  await screen.tap('添加或注册新账号')
  await screen.tap('添加已有账号')
  await screen.back()
  await screen.tap('新来的朋友')
  await screen.see('请重新登录该账号')
  expect(screen.text()).not.toContain('账号切换中')
  expect(globalStore.user.userInfo.userName).toBe('chenmo')
})

test('changes a phone number with an SMS code and the login password', async () => {
  const phone = '16612345678'
  const screen = await openPage('/pagesA/mine/phoneNumber/bindPhoneNumber')
  await screen.see('13800000002')
  await screen.tap('修改手机号')
  await screen.type('请输入新手机号', phone.slice(0, 10))
  await screen.tap('获取验证码')
  expect(screen.toasts()).toEqual(['手机号格式错误'])
  expect(screen.sent.last('/user/phone/change/code')).toBeUndefined()
  // Nobody else has the user's own number, so the message must not say so.
  await screen.type('+86', '13800000002')
  await screen.tap('获取验证码')
  expect(screen.toasts().at(-1)).toBe('该手机号已绑定账号')

  await screen.type('+86', phone)
  await screen.tap('获取验证码')
  await screen.see(/^\d\ds/m)
  await screen.type('请输入验证码', codeOf(screen, phone))
  await screen.tap('确认修改')
  expect(screen.toasts().at(-1)).toBe('请输入密码')
  await screen.type('请输入登录密码', demoPassword)
  await screen.tap('确认修改')
  expect(screen.toasts().at(-1)).toBe('修改成功')
  expect(screen.text()).toContain(phone)
})

test('tells users who signed up by SMS that they need a login password before they can change their number', async () => {
  const [current, phone] = ['13912345678', '16612345678']
  const screen = await openPage(`/pages/login/fillCode?type=login&phoneNumber=${current}`, { as: null })
  await screen.see('验证码已发送')
  await screen.type('验证码', codeOf(screen, current))
  await screen.settle()
  nav.push('/pagesA/mine/phoneNumber/editPhoneNumber')
  await screen.type('+86', phone)
  await screen.tap('获取验证码')
  await screen.type('请输入验证码', codeOf(screen, phone))
  await screen.type('请输入登录密码', demoPassword)
  await screen.tap('确认修改')
  expect(screen.toasts().at(-1)).toBe('您还没有登录密码，请先用账户设置里的“修改密码”设置一个')
})

test('asks users without a phone number to bind one before they change the password', async () => {
  const phone = '13912345678'
  const screen = await openPage('/pagesA/mine/accountSet', { as: 'new' })
  userOf(screen, demoUser.newcomer).phone = ''
  await loadUser()
  await screen.tap('修改密码')
  expect(screen.toasts().at(-1)).toBe('修改密码前请绑定手机号')
  await screen.type('请输入手机号', phone)
  await screen.tap('获取验证码')
  // The new number is shown even if the user can't be reloaded.
  screen.fail('/user/getInfo')
  await screen.type('输入验证码', codeOf(screen, phone))
  await screen.tap('确认绑定')
  expect(screen.text()).toMatch(/当前绑定手机号\s*13912345678/)
})

test('a manual retry does not wait for an automatic one that hangs', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/mine/accountSet', { before: ({ fail }) => fail('/user/getInfo') })
  screen.hold('/user/getInfo')
  await screen.wait(3000)
  const arrive = screen.hold('/user/getInfo')
  await screen.tap('账户信息加载失败，点击重试')
  await screen.wait(40_000)
  expect(screen.text()).not.toContain('加载失败')
  await arrive()
  await screen.see('用户名：chenmo')
})

test('a bank card is added and unbound', async () => {
  const screen = await openPage('/pagesA/mine/bankCardManage')
  await screen.see('暂无银行卡')
  await screen.tap('添加银行卡')
  await screen.type('请输入银行卡号', '6222020200001234567')
  await screen.tap('开户行')
  await screen.tap('农业银行')
  await screen.type('请输入开户支行', '杭州西湖支行')
  await screen.type('请输入银行预留号码', '16612345678')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['手机号格式不正确'])
  await screen.type('银行预留号码', '13912345678')
  await screen.tap('保存')
  await screen.see('**** **** **** 4567')
  await screen.tap('解绑')
  await screen.tap('确定')
  await screen.see('暂无银行卡')
})

test('minor mode is switched on and off with a password, which never appears in a URL', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/mine/accountSet')
  await screen.tap('未成年人模式')
  await screen.tap('开启未成年人模式')
  await screen.type('验证码', '2468')
  await screen.tap('确定')
  await screen.see('2468')
  await screen.tap('确认密码')
  await screen.type('请输入手机号', '+86 139 1234 5678')
  await screen.tap('确定')
  expect(JSON.stringify(screen.route())).not.toContain('2468')
  await screen.type('请输入孩子年龄', '9')
  screen.reply('/live/teen/set', { code: 500, msg: '暂时无法开启' }, { once: true })
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['暂时无法开启'])
  await screen.tap('确定')
  await screen.see('未成年人模式已开启')
  expect(userOf(screen).minorMode).toMatchObject({ phone: '13912345678', age: 9 })
  await screen.wait(2000)
  expect(screen.route().path).toBe('/pages/index/index')

  nav.push('/pagesA/mine/minorMode/closeMinorModeStepNormal')
  await screen.settle()
  await screen.type('验证码', '1111')
  expect(screen.toasts().at(-1)).toBe('密码错误')
  await screen.type('验证码', '2468')
  expect(userOf(screen).minorMode).toBeUndefined()
})

test("an SMS code to the parent's phone replaces a forgotten password", async () => {
  const parent = '13912345678'
  const screen = await openPage('/pagesA/mine/minorMode/closeMinorModeStep1', {
    before: ({ platform }) => {
      platform.db(users).get(demoUser.buyer)!.minorMode = { phone: parent, passwordHash: '', age: 9 }
    },
  })
  await screen.tap('确定')
  await screen.see(`短信已发送至${parent}`)
  await screen.see(/重新发送\(60\)/)
  await screen.type('验证码', codeOf(screen, parent))
  await screen.see('家长身份验证成功')
  expect(userOf(screen).minorMode).toBeUndefined()
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
})

async function fillInRealName(screen: Screen) {
  await screen.tap('实名认证')
  const photo = () => new File(['photo'], 'card.jpg', { type: 'image/jpeg' })
  await screen.tap('上传人像面')
  await screen.tap('相册')
  await screen.pick(photo())
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请上传身份证背面照'])
  expect(screen.sent.last('/file/upload')?.headers.authorization).toMatch(/^Bearer ./)
  await screen.tap('上传国徽面')
  await screen.tap('拍照')
  await screen.pick(photo())
  await screen.type('请输入您的姓名', '陈默')
  await screen.type('请输入您的身份证号', '33010619900307002X')
  await screen.type('请填写联系人手机号', '13800000002')
}

test('sends the real name with both sides of the ID card, and shows it in the settings', async () => {
  const screen = await openPage('/pagesA/mine/accountSet')
  await fillInRealName(screen)
  await screen.tap('提交')
  await screen.see('(*默)已认证')
})

test('shows the real name in the settings, even if the reply was lost and the next attempt is refused', async () => {
  const screen = await openPage('/pagesA/mine/accountSet')
  await fillInRealName(screen)
  screen.loseReply('/user/real')
  await screen.tap('提交')
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('已完成实名认证')
  await screen.back()
  await screen.tap('离开')
  await screen.see('(*默)已认证')
})
