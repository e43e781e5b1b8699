import { afterEach, expect, test } from 'vitest'
import { createPlatform, type Platform } from '~platform/index'
import { signIn, testCaller } from '~platform/testCaller'
import { newBuildingDraft, newRentDraft, newSellDraft, type BuildingDraft } from './listingDraft'
import { houseFacilityTable, houseTipTable, toTagGroups } from './options'
import { toDraft, toRelease, type ReleasableDraft } from './release'

const common = (tips: number, facilities: number) => ({
  title: '阳光房',
  areaSize: '88.5',
  describe: '安静，采光好',
  areaIds: [330000, 330100, 330106],
  areaString: ['浙江省', '杭州市', '西湖区'],
  houseImgList: ['/1.png', '/2.png'],
  houseTipList: toTagGroups(houseTipTable[tips], ['近地铁', '南北通透']),
  houseFacilityList: toTagGroups(houseFacilityTable[facilities], ['空调', '电梯', '客梯']),
})
const home = {
  communityName: '金桂苑',
  room: 3,
  living: 2,
  bath: 1,
  orientation: '东',
  buildingNumber: '3栋502室',
  floor: '5',
  totalFloor: '11',
  viewHouseTimeTemplate: [{ id: 4, name: '周末', dayTypeIndex: 1 as const, dayTypeList: [] }],
  viewHouseTimeText: '周末',
}
const building = (type: BuildingDraft['type'], changes: Partial<BuildingDraft>): BuildingDraft => ({
  ...newBuildingDraft(type),
  ...common(4, 2),
  address: '桂花路8号',
  ...changes,
})
const rent = { rent: '6500', depositMonth: '2', payMonth: '3', rentPeriod: 12, freePeriod: 1 }
const floors = { floor: '1', totalFloor: '4' }
const office = { ...floors, officeType: 4, decoration: 2, efficiencyRate: '70', isSplit: 1, isRegister: 2 } as const

const drafts: ReleasableDraft[] = [
  {
    ...newRentDraft(),
    ...common(1, 1),
    ...home,
    propertyType: 3,
    rent: '5200',
    depositMonth: '1',
    payMonth: '12',
    moveInTime: { id: 2, time: '2026-06-01' },
    managementFee: '360',
    waterBill: '3.1',
    electricityBill: '0.56',
    minRentTime: 6,
  },
  {
    ...newSellDraft(),
    ...common(3, 1),
    ...home,
    houseImgList: [],
    decoration: 3,
    propertyType: 2,
    propertyAge: '0',
    isFullFiveUnique: 0,
    schoolZone: '已占用',
    ownerType: '亲属',
    propertyStatus: '自住',
    price: '2350000',
    houseDetailImgList: ['/3.png', '/4.png'],
    houseTypeImgList: ['/5.png'],
    exteriorImgList: ['/6.png'],
  },
  building('rentShop', {
    ...rent,
    storeInfo: {
      ...floors,
      storeType: 3,
      cubicContent: { width: '5', height: '3.5', depth: '12' },
      waterBill: '4.1',
      electricityBill: '0.9',
      isTransferId: 1,
      transferFee: '2.01',
    },
  }),
  building('sellShop', { storeInfo: { ...floors, storeType: 7, isTransferId: 2, price: '120.5' } }),
  building('rentoffice', { ...rent, officeInfo: { ...office, isIncludePropertyFee: 2 } }),
  building('selloffice', { officeInfo: { ...office, price: '300' } }),
]
const addresses: Record<ReleasableDraft['type'], string> = {
  rent: 'releaseEntireUnitProperties',
  sell: 'releaseSecondHandHouseSale',
  rentShop: 'releaseShopRent',
  sellShop: 'releaseShopSale',
  rentoffice: 'releaseOfficeBuildingRent',
  selloffice: 'releaseOfficeBuildingSale',
}
const papers = { houseBookIndexPageImg: '/7.png', houseBookInfoPageImg: '/8.png', ownerName: '林夏' }

let platform: Platform
afterEach(() => platform?.close())

test.each(drafts)('a $type draft is unchanged after it was published and opened again', async (draft) => {
  platform = createPlatform({ now: Date.UTC(2026, 4, 1) })
  const call = testCaller(platform)
  const { data: session } = await call('POST /house/user/login', undefined, await signIn(platform, '13800000001'))
  const ask = (address: string, body: unknown) => call(`POST /house/${address}`, body, session.access_token)

  expect((await ask(addresses[draft.type], toRelease(draft, 2, papers))).msg).toBe('提交成功')
  platform.schedule.advance(6_000)
  const isRent = draft.type.startsWith('rent')
  const { rows } = await ask(`businessRelease${isRent ? 'Rent' : 'Sale'}List/1/1`, { propertyStatus: [2], publishTypes: [2] })
  const { data } = await ask('own/read', { id: rows[0].id, ilk: isRent ? 'rent' : 'sale' })
  expect(toDraft(data)).toEqual({ ...draft, id: rows[0].id, publishType: 2, papers })
})

test.each([
  ['a fee typed before choosing "no" is ignored', { isTransferId: 2 as const, transferFee: '8.5' }, 0],
  ['the amount is converted to yuan exactly', { isTransferId: 1 as const, transferFee: '2.01' }, 20_100],
])('transfer fee of a shop: %s', (_, storeInfo, fee) => {
  expect(toRelease(building('sellShop', { storeInfo }), 1, {}).properties.transferFee).toBe(fee)
})

test('sends cleared fields as empty, and leaves out untouched ones', () => {
  const sent = JSON.parse(JSON.stringify(toRelease({ ...newRentDraft(), floor: '' }, 1, {}).properties))
  expect([sent.floor, 'totalFloor' in sent, 'moveInDate' in sent]).toEqual(['', false, false])
})
