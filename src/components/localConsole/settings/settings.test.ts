import { beforeEach, expect, test } from 'vitest'
import { lifeShops } from '~platform/domains/life/records/shops'
import { takeoutShops } from '~platform/domains/takeout/records/shops'
import { setDevicePosition } from '~test/device'
import { openPage, type Screen } from '~test/page'

const TAKEOUT = '/wmstore/takeout/business'
const LIFE = '/city-store/business'

beforeEach(() => setDevicePosition())

async function move(screen: Screen) {
  await screen.tap('经营地址')
  for (const name of ['浙江省', '宁波市', '海曙区']) await screen.tap(name)
  await screen.tap('详细地址')
  await screen.tap('使用此地址')
}
/** The first save is refused and the second accepted. Further taps are ignored. */
async function save(screen: Screen, path: string) {
  screen.reply(`PUT ${path}`, { code: 500, msg: '服务器繁忙' }, { once: true })
  for (let tap = 0; tap < 4; tap++) await screen.tap('保存')
  expect(screen.sent.to(`PUT ${path}`)).toHaveLength(2)
}

test('a takeout shop changes its address, minimum order and delivery fees', async () => {
  const screen = await openPage('/pagesA/takeoutSeller/storeSetting', {
    as: 'seller',
    before: ({ reply }) => reply(`${TAKEOUT}/1`, { code: 500, msg: '加载失败' }, { once: true }),
  })
  expect(screen.text()).not.toContain('保存')
  await screen.tap('点击重试')
  await screen.see('按距离收费')
  await screen.type('起送价', '-1')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('起送价不得小于0')
  await screen.type('起送价', '25')
  await screen.tap('配送设置')
  await screen.tap('雨雪天气')
  await screen.tap('保存')
  await screen.see('雨雪天气')
  await move(screen)
  await save(screen, TAKEOUT)
  expect(screen.toasts().slice(-2)).toEqual(['服务器繁忙', '保存店铺设置成功!'])
  const { latitude } = screen.sent.last(`PUT ${TAKEOUT}`)!.body as { latitude: number }
  expect(screen.platform.db(takeoutShops).get(1)).toMatchObject({
    businessName: '林夏的小厨房',
    licenseCAddress: '浙江省杭州市西湖区',
    address: expect.stringMatching(/^(?!.*区)./),
    latitude,
    moq: 25,
    delivertyId: 11,
  })
  expect(latitude).toBeCloseTo(30.2741, 2)
})

test('a life-services shop changes its address and removes its picture', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/shopManage', { as: 'seller' })
  await screen.see('翠苑街道')
  await screen.type('店铺名称', '')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['店铺名称不能为空'])
  await screen.type('店铺名称', '林夏到家')
  await screen.tap('删除店铺头像')
  await screen.tap('店铺类型')
  await screen.tap('上门')
  await move(screen)
  expect(screen.text()).toContain('浙江省杭州市西湖区\n')
  await save(screen, LIFE)
  expect(screen.toasts().at(-1)).toBe('保存成功！')
  expect(screen.sent.last(`PUT ${LIFE}`)!.body).toMatchObject({ id: 1, businessPic: null, serviceType: 2, storeOwer: '林夏' })
  expect(screen.platform.db(lifeShops).get(1)).toMatchObject({
    businessName: '林夏到家',
    cityName: '杭州市',
    areaName: '西湖区',
    street: '',
  })
})

test('a shop that moves to another city is saved with the new city and district', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/shopManage', { as: 'seller' })
  await screen.see('翠苑街道')
  await screen.tap('经营地址')
  for (const name of ['浙江省', '宁波市', '海曙区']) await screen.tap(name)
  await screen.tap('保存')
  const { provinceId, cityId, areaId } = screen.sent.last(`PUT ${LIFE}`)!.body as Record<string, number>
  expect([provinceId, cityId, areaId]).toEqual([330000, 330200, 330203])
  expect(screen.platform.db(lifeShops).get(1)).toMatchObject({ cityName: '宁波市', areaName: '海曙区' })
})
