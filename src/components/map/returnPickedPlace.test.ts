import { beforeEach, expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { returnPickedPlace, reopenForm, type PickedPlace } from './returnPickedPlace'

const place = { name: '图书馆', address: '东风路7号', lonlat: '120.5,30.25' }
const position = { longitude: 120.5, latitude: 30.25 }
const onMap = { ...position, type: '1', addressParams: '浙江省杭州市', address: '东风路7号图书馆' }
const inSearch = { ...position, type: '2', activeAddress: '图书馆', city: '杭州市', address: '东风路7号' }

/** What the form receives, in whichever way it is passed. */
const readReceived = () => ({
  form: storage.get<{ name: string }>('publishAddressInfo'),
  takeout: globalStore.takeout.addressInfo.address && { ...globalStore.takeout.addressInfo },
  takeoutStore: globalStore.takeoutSeller.OpenStoreInfo,
  lifeStore: globalStore.lifeServicesSeller.OpenStoreInfo,
})

beforeEach(() => {
  vi.restoreAllMocks()
  storage.remove('publishAddressInfo')
  globalStore.takeout.setAddressInfo({})
  globalStore.takeoutSeller.setOpenStoreInfo({ businessName: '老街面馆' })
  globalStore.lifeServicesSeller.setOpenStoreInfo({ businessName: '清洁到家' })
})

const text = { address: '东风路7号', name: '图书馆', both: '东风路7号图书馆' }
type Expected = (address: string) => object
const form: Expected = (name) => ({ form: { name, ...position } })
const takeout: Expected = (address) => ({ takeout: { ...position, address } })
const takeoutStore: Expected = (address) => ({ takeoutStore: { businessName: '老街面馆', ...position, address } })
const lifeStore: Expected = (address) => ({ lifeStore: { businessName: '清洁到家', ...position, address } })

test.each<[string, Expected, ...texts: (keyof typeof text)[]]>([
  ['/pagesA/mine/editorAddress', form, 'address', 'both', 'both'],
  ['/pagesA/live/publish/releaseStatus', form, 'address', 'both', 'name'],
  ['/pagesA/takeout/index', takeout, 'name', 'name', 'name'],
  ['/pagesA/takeoutSeller/createStore/personApplyStore', takeoutStore, 'both', 'both', 'name'],
  ['/pagesA/lifeServicesSeller/createStore/applyStore', lifeStore, 'both', 'both', 'both'],
])('%s receives the place with the text that it expects', (url, expected, ...texts) => {
  const back = vi.spyOn(nav, 'back').mockReturnValue()
  for (const [index, from] of (['map', 'nearby', 'search'] as const).entries()) {
    returnPickedPlace(url, { place, from })
    expect(readReceived()).toMatchObject(expected(text[texts[index]!]))
    expect(back).toHaveBeenLastCalledWith(from === 'search' ? 2 : 1)
  }
})

test.each([
  ['/pagesA/takeout/dish/index', 'takeoutReceiveAddressChange', place],
  ['/pagesA/usedCar/applyStore', 'getStreet', place],
  ['/pagesA/takeout/index', 'takeoutIndexLocation', undefined],
])('%s is notified by the event %s', (url, event, payload) => {
  vi.spyOn(nav, 'back').mockReturnValue()
  const emit = vi.spyOn(bus, 'emit')
  returnPickedPlace(url, { place, from: 'map' })
  expect(emit.mock.lastCall).toEqual(payload ? [event, payload] : [event])
})

const region = { province: '浙江省', city: '杭州市' }

test.each<[PickedPlace['from'], object]>([
  ['nearby', onMap],
  ['search', inSearch],
])('the warehouse tab gets a place from %s', (from, pick) => {
  const switchTab = vi.spyOn(nav, 'switchTab').mockReturnValue(true)
  globalStore.mapDataUrl = { addressParams: '上海市上海市', activeAddress: '外滩' }
  returnPickedPlace('/pagesA/warehouse/index', { place, from, ...region })
  expect(globalStore.mapDataUrl).toEqual(pick)
  expect(switchTab.mock.lastCall![0]).toMatch(/^\/pagesA\/warehouse\/index\?.*type=/)
})

const FORM = '/pagesA/mine/releaseStatus'
test.each<[PickedPlace['from'], below: string[], surplus: number, object]>([
  ['map', [], 0, onMap],
  ['map', [FORM], 1, onMap],
  ['search', ['/pagesA/map/app'], 1, inSearch],
  ['search', [FORM, '/pagesA/map/app'], 2, inSearch],
])('any other form opens again with a place from %s, above %j', (from, below, surplus, pick) => {
  const open = ['/pages/mine/index', ...below, '/this'].map((path) => ({ path, url: path, query: {} }))
  vi.spyOn(nav, 'pages').mockReturnValue(open)
  const back = vi.spyOn(nav, 'back').mockReturnValue()
  const redirect = vi.spyOn(nav, 'redirect').mockReturnValue(true)
  returnPickedPlace(FORM, { place, from, ...region })
  expect(back.mock.calls).toEqual(surplus ? [[surplus]] : [])
  expect(redirect).toHaveBeenCalledWith(FORM, pick)
})

test.each([
  ['/pagesA/warehouse/index', 'switchTab', ['/pagesA/warehouse/index']],
  [FORM, 'redirect', [FORM, { type: '1' }]],
  ['/pagesA/warehouse/applicationInfomation', 'redirect', ['/pagesA/warehouse/applicationInfomation', { type: '1' }]],
  ['/pagesA/live/publish/releaseStatus', 'redirect', undefined],
] as const)('reopens %s when the picker closes without a place, if the picker has replaced the form', (url, way, call) => {
  const open = vi.spyOn(nav, way).mockReturnValue(true)
  expect(reopenForm(url)).toBe(!!call)
  expect(open.mock.lastCall).toEqual(call)
})
