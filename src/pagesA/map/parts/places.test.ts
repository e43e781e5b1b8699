import { beforeEach, expect, test, vi } from 'vitest'
import type { MapPlace } from '@/core/mapService'
import { nav } from '@/kit/nav'
import { openPage, type Screen } from '~test/page'

const EDITOR = '/pagesA/mine/editorAddress'
const PICKER = `/pagesA/map/app?url=${EDITOR}`
const SEARCH = `/pagesA/mine/locationAddress?province=浙江省&city=杭州市&addressCity=杭州市&url=${EDITOR}`
const FIELD = '小区/写字楼/学校等'

let device: { latitude: number; longitude: number } | undefined
beforeEach(() => {
  device = { latitude: 30.2741, longitude: 120.1551 }
  const getCurrentPosition = (tell: (fix: object) => void, fail: (error: object) => void) =>
    device ? tell({ coords: device }) : fail({ code: 2 })
  vi.stubGlobal('isSecureContext', true)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
})

const info = (screen: Screen) => screen.query<HTMLTextAreaElement>('textarea')?.value

test('fills in the address at the centre of the map, and for a place from the list also its name', async () => {
  const screen = await openPage(EDITOR)
  await screen.tap('地图')
  await screen.tap('使用此地址')
  expect(screen.route().path).toBe(EDITOR)
  expect(info(screen)).toMatch(/^(?!.*[省市区]).+号$/)

  await screen.tap('地图')
  const place = screen.query('.nearby li')!
  const [name, address] = [...place.querySelectorAll('b, span')].map((part) => part.textContent)
  await screen.tap(place.querySelector('button')!)
  expect(info(screen)).toBe(`${address!.replace('西湖区', '')}${name}`)
})

test('a chosen place replaces the region of the form', async () => {
  const screen = await openPage(EDITOR)
  await screen.type('请输入收件人', '许知远')
  await screen.type('请输入手机号', '13912345678')
  await screen.tap('请选择所在地区')
  for (const name of ['浙江省', '宁波市', '海曙区']) await screen.tap(name)
  await screen.tap('地图')
  await screen.see(/当前地址\n浙江省杭州市(..区)/)
  const [, district] = /当前地址\n浙江省杭州市(..区)/.exec(screen.text())!
  await screen.tap('使用此地址')
  await screen.tap('保存')
  expect(screen.sent.last('/user/addAddress')?.body.address).toMatchObject({
    province_id: expect.any(Number),
    city_name: '杭州市',
    area_name: district,
    area_id: expect.any(Number),
  })
})

test.each(['map', 'search'])('returns the place from the %s to the page that asked for it', async (from) => {
  const screen = await openPage('/pages/mine/index')
  const answer = nav.ask<MapPlace>('/pagesA/map/app')
  await screen.settle()
  if (from === 'map') await screen.tap('使用此地址')
  else {
    await screen.tap(FIELD)
    await screen.type(FIELD, '图书馆')
    await screen.tap('西湖区图书馆')
  }
  expect((await answer)?.lonlat).toMatch(/^120\.\d+,30\.\d+$/)
  expect(screen.route().path).toBe('/pages/mine/index')
})

test('lets the user choose a city when the position is unknown', async () => {
  device = undefined
  const screen = await openPage(PICKER)
  await screen.see('无法获取当前位置')
  await screen.tap('选择城市')
  for (const name of ['上海市', '上海市', '徐汇区'])
    await screen.tap(screen.queryAll('.group button').find((row) => row.textContent!.trim() === name)!)
  await screen.see(/当前地址\n上海市徐汇区/)
})

test('ignores replies for an earlier centre of the map', async () => {
  let arrive = () => {}
  const screen = await openPage(PICKER, {
    before({ hold }) {
      const late = { formatted_address: '迟到的地址', addressComponent: { province: '迟到省', city: '', county: '', address: '' } }
      arrive = hold('/map/geocoder', { result: late })
    },
  })
  await screen.tap('回到我的位置')
  await screen.see(/当前地址\n浙江省杭州市/)
  arrive()
  await screen.settle()
  expect(screen.text()).not.toContain('迟到')
})

test("a failed address can be requested again, and can't be used before", async () => {
  const screen = await openPage(PICKER, { before: ({ fail }) => fail('/map/geocoder', { once: true }) })
  await expect(screen.tap('使用此地址')).rejects.toThrow('disabled')
  await screen.tap('地址获取失败，点击重试')
  await screen.see(/当前地址\n浙江省杭州市/)
})

test('searches once the position of the city is known, and remembers the words', async () => {
  vi.useFakeTimers()
  const city = { location: { lon: 121.55, lat: 29.87 } }
  let arrive = () => {}
  const screen = await openPage(SEARCH, { before: ({ hold }) => (arrive = hold('/map/geocoder', city)) })
  await screen.type(FIELD, '人民政府')
  await screen.wait(500)
  expect(screen.sent.to('/map/v2/search')).toEqual([])
  arrive()
  await screen.see('海曙区人民政府')
  expect(JSON.parse(screen.sent.last('/map/v2/search')!.query.postStr!)).toMatchObject({ keyWord: '人民政府', queryType: 1 })

  await screen.type(FIELD, '')
  await screen.wait(500)
  await screen.see(/历史搜索\n人民政府/)
  await screen.tap('清空搜索记录')
  await screen.tap('确认')
  await screen.gone('历史搜索')
  expect(screen.toasts()).toContain('清除历史记录成功')
})

test('a late reply does not replace the results of a newer search', async () => {
  vi.useFakeTimers()
  const screen = await openPage(SEARCH)
  const place = { name: '迟到的地点', address: '', lonlat: '120,30' }
  const arrive = screen.hold('/map/v2/search', { pois: [place] })
  await screen.type(FIELD, '学校')
  await screen.wait(500)
  await screen.type(FIELD, '图书馆')
  await screen.wait(500)
  await screen.see('西湖区图书馆')
  await arrive()
  expect(screen.text()).not.toContain('迟到的地点')
  expect(screen.sent.to('/user/address/search/add').map(({ body }) => body.keywords)).toEqual(['学校', '图书馆'])
})
