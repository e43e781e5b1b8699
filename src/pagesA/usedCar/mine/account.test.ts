import { expect, test } from 'vitest'
import { createPlatform } from '~platform/index'
import { profiles, stores } from '~platform/domains/cars/records/stores'
import { demoUser, users } from '~platform/domains/people/records'
import { makePicture, setDevicePosition } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { findNameError } from '../parts/account/nickname'
import { isIdCardNumber } from '../parts/mine/idCardNumber'

const CENTRE = '/pagesA/usedCar/mine/index'

test.each([
  ['车', '昵称长度不能少于2个字符'],
  ['车'.repeat(24), ''],
  ['车'.repeat(25), '昵称长度不能超过24个字符'],
  ['a/b', '昵称不能包含@、<、>、/等无效字符'],
])('validates the name "%s"', (name, message) => expect(findNameError(name)).toBe(message))

test.each([
  ['11010519491231002X', true],
  ['11010519491231002x', true],
  ['110105194912310021', false],
  ['11010519491331002X', false],
  ['11010519491200002X', false],
  ['1101051949123100', false],
  ['11010519491231002XX', false],
])('the identity number %s is valid: %s', (number, isValid) => expect(isIdCardNumber(number)).toBe(isValid))

test('saves name and picture together, and restores the old picture if the server refuses a new one', async () => {
  const screen = await openPage(CENTRE)
  const profile = () => screen.platform.db(profiles).get(demoUser.buyer)!
  const picture = () => screen.query<HTMLImageElement>('.picture img')?.src
  const former = { pic: screen.platform.db(users).get(demoUser.buyer)!.avatar, shown: picture() }

  await screen.tap('编辑名字')
  await screen.type('名称', '小陈/看车')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['昵称不能包含@、<、>、/等无效字符'])
  await screen.type('名称', '小陈看车')
  await screen.tap('保存')
  expect(profile()).toMatchObject({ userName: '小陈看车', pic: former.pic })

  const changePicture = async () => {
    await screen.tap('更换头像')
    await screen.tap('上传新头像')
    await screen.pick(makePicture('me'))
    await screen.tap('关闭')
  }
  screen.reply('/car/user/update', { code: 500, msg: '图片不合规' }, { once: true })
  await changePicture()
  expect([screen.toasts().at(-1), picture(), profile().pic]).toEqual(['图片不合规', former.shown, former.pic])
  await changePicture()
  expect(profile()).toMatchObject({ userName: '小陈看车', pic: screen.sent.last('/car/user/update')!.body.pic })
  expect(profile().pic).not.toBe(former.pic)
  await screen.see('小陈看车')
})

async function verify(screen: Screen) {
  await screen.tap('未进行认证')
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('请上传身份证正面照')
  for (const side of ['正面', '反面']) {
    await screen.tap(`点击拍摄/上传${side}`)
    await screen.tap('相册')
    await screen.pick(makePicture(side))
  }
  await screen.type('请输入姓名', '王新')
  await screen.type('请输入身份证号', '11010519491231002x')
  await screen.type('请输入手机号', '13800000003')
  await screen.tap('提交')
  await screen.see('常用工具')
  const { realName } = screen.platform.db(users).get(demoUser.newcomer)!
  expect(realName).toMatchObject({ trueName: '王新', card: '11010519491231002x', phone: '13800000003' })
  expect(realName!.pictures).toHaveLength(2)
}

test.each([
  ['/pagesA/usedCar/index', '发布', '发布', '/pagesA/usedCar/store/saleCar'],
  [CENTRE, '未进行认证', '我要入驻', '/pagesA/usedCar/creatShop/applyStore'],
])('on %s, a user who comes back verified can go on at once', async (page, toVerification, next, opened) => {
  const screen = await openPage(page, { as: 'new' })
  await screen.tap(toVerification)
  expect(screen.route().path).toBe('/pagesA/usedCar/mine/realName')
  screen.platform.db(users).get(demoUser.newcomer)!.realName = { trueName: '王新', card: '', phone: '', pictures: [] }
  const arrive = screen.hold('/car/user')
  await screen.back()
  await screen.tap(next)
  await arrive()
  expect([screen.route().path, screen.toasts()]).toEqual([opened, []])
})

test('asks Android for the camera only after the user agrees, and points to the settings after a refusal', async () => {
  const asked: string[] = []
  window.orvaneShell = {
    permissionState: async () => 'denied',
    requestPermission: async (permission) => {
      asked.push(permission)
      return 'denied'
    },
  }
  Object.defineProperty(navigator, 'userAgent', { value: 'Android', configurable: true })
  const screen = await openPage('/pagesA/usedCar/mine/realName', { as: 'new' })
  for (const step of ['点击拍摄/上传正面', '拍照', '取消']) await screen.tap(step)
  expect(asked).toEqual([])
  for (const step of ['点击拍摄/上传正面', '拍照', '开启']) await screen.tap(step)
  await screen.see('你还没有开启拍照权限')
  expect(asked).toEqual(['camera'])
  delete (navigator as { userAgent?: string }).userAgent
  delete window.orvaneShell
})

async function fillIn(screen: Screen) {
  for (const text of ['点击拍摄/上传营业执照', '点击拍摄/上传人像面', '点击拍摄/上传国徽面', '上传店铺照片', '上传企业门店租赁合同']) {
    await screen.tap(text)
    await screen.tap('相册')
    await screen.pick(makePicture(text))
  }
  await screen.type('请输入店铺名称', '拒绝车行')
  await screen.tap('店铺地址')
  await screen.tap('北京市')
  await screen.see('入驻信息登记')
  expect(screen.text()).toContain('北京市')
}

test('a user verifies their name, applies for a store, is rejected, applies again and becomes a dealer', async () => {
  setDevicePosition()
  const platform = createPlatform()
  const screen = await openPage(CENTRE, { as: 'new', platform })
  await screen.tap('我要入驻')
  expect(screen.toasts()).toEqual(['请先进行实名认证'])
  await verify(screen)
  await screen.see('已认证')

  await screen.tap('我要入驻')
  await fillIn(screen)
  // Photos of the store are public, so they are uploaded without authorization.
  expect(
    screen.sent
      .to('/file/upload')
      .slice(-5)
      .map(({ headers }) => !!headers.authorization),
  ).toEqual([true, true, true, false, true])
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('请输入店铺详细地址')
  await screen.tap('详细地址')
  await screen.see('使用此地址')
  await screen.tap('使用此地址')
  // The region follows from the chosen place.
  await screen.see('浙江省杭州市')
  await screen.back()
  await screen.tap('继续填写')
  void screen.tap('提交')
  await screen.tap('提交')
  await screen.see('常用工具')
  expect(screen.sent.to('POST /car/business/add')).toHaveLength(1)
  const store = platform.db(stores).find({ ownerId: demoUser.newcomer })!
  expect(store).toMatchObject({ businessName: '拒绝车行', areaName: '浙江省杭州市', cityName: '杭州市', state: 2 })
  expect(store.street).toMatch(/^西湖区(?!.*西湖区)/)
  expect([store.latitude, store.longitude].map(Number)).toEqual([expect.closeTo(30.2741, 1), expect.closeTo(120.1551, 1)])

  await screen.tap('我要入驻')
  await screen.see('请您耐心等待，您提交的申请还在审核中…')
  await screen.back()
  platform.schedule.advance(6000)
  await screen.tap('我要入驻')
  await screen.see(store.reason)
  await screen.tap('重新申请')
  expect(screen.query<HTMLInputElement>('[aria-label=店铺名称]')!.value).toBe('拒绝车行')
  await screen.type('店铺名称', '新来车行')
  await screen.tap('提交')
  await screen.see('常用工具')
  platform.schedule.advance(6000)
  await screen.tap('我要入驻')
  await screen.see('审核通过')
  await screen.back()
  await screen.tap('切换角色')
  expect(screen.query('[aria-current=true]')?.textContent).toContain('用户端')
  await screen.tap('用户端')
  await screen.tap('我要入驻')
  await screen.see('入驻信息')
  expect(screen.query<HTMLInputElement>('[aria-label=店铺名称]')).toMatchObject({ value: '新来车行', readOnly: true })
  expect(platform.db(stores).list({ ownerId: demoUser.newcomer })).toHaveLength(1)
})
