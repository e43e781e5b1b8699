import { expect, test, vi } from 'vitest'
import type { HouseProperty } from '@/api/houseListings'
import * as feedback from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { openHousePropertyDetail } from './openListing'
import * as texts from './texts'

const house = (fields: Partial<HouseProperty>): HouseProperty => ({ id: 7, ilk: 'rent', ...fields })

test.each([
  [texts.housePropertyTypeName('6'), '商铺'],
  [texts.housePropertyTypeName(12), '未知类型'],
  [texts.houseDecorationName(4) + texts.houseDecorationLabel(undefined), '未知类型'],
  [texts.formatHouseLayout({ room: 3, living: '2', bath: 1 }), '3室2厅1卫'],
  [texts.formatHouseLayout({ room: 2, living: 0, bath: 1 }), '2室1卫'],
  [texts.formatHouseLayout({}), ''],
  [texts.formatHouseLayoutChoice({ room: 2, living: 0, bath: 1 }), '2房0厅1卫'],
  [texts.formatHouseLayoutChoice({ room: 0, living: 1, bath: 1 }), '请选择'],
  [texts.formatHousePriceWan(1_500_000), '150万'],
  [texts.formatHousePriceWan(1_234_567), '123.4567万'],
  [texts.formatHousePriceWan(12_345_678.9), '1234.5679万'],
  [texts.formatHousePriceWan('1500000'), '150万'],
  [texts.formatHousePriceWan(NaN), '0万'],
  [texts.houseDailyRentPerSquareMetre(house({ price: 3000, propertiesExt: { areaSize: 100 } })), '1.00'],
  [texts.houseDailyRentPerSquareMetre(house({ price: 3000 })), '0.00'],
  [texts.formatHouseLeaseTerms(house({ propertiesRent: { leaseTerm: 12 } })), '起租期12个月 , 免租期0个月'],
  [texts.formatHouseUtilityPrices(house({ propertiesRent: { electricityBill: 0.6, waterBill: 0 } })), '电费0.6元/度 , 水费0元/吨'],
  [texts.formatHouseUtilityPrices(house({})), ''],
  [texts.formatHouseShopDimensions(house({ propertiesExt: { frontage: 5, depth: '12' } })), '面宽5米 ,  , 进深12米'],
  [texts.houseSubTypeLabel({ propertiesExt: { storeType: 0, officeType: 5 } }), '商务公寓'],
  [texts.houseSubTypeLabel({ propertiesExt: { storeType: 9 } }), '未知类型'],
  [texts.houseSubTypeLabel({}), ''],
  [
    texts.houseListingSummary(
      house({ propertyType: '3', propertiesLayout: { room: 4, living: 2, bath: 3, areaSize: 180, orientation: '南' } }),
    ),
    '4室2厅3卫 | 180㎡ | 南',
  ],
  [texts.houseListingSummary(house({ propertyType: 1 })), ''],
  [texts.houseListingSummary(house({ ilk: 'sale', propertyType: 7, propertiesExt: { areaSize: 96 } })), '出售 | 96㎡ | 写字楼'],
  [texts.houseTips({ houseTipList: '["近地铁"' }).join(), ''],
  [texts.houseState({ status: '0' }).text + texts.houseState({}).text, '审核失败'],
])('formats a text about a listing as %j', (text, expected) => {
  expect(text).toBe(expected)
})

test('opens a listing on the page for its type, and a new building on none', () => {
  const push = vi.spyOn(nav, 'push').mockReturnValue(true)
  const toast = vi.spyOn(feedback, 'toast').mockReturnValue(undefined)
  const kinds: Partial<HouseProperty>[] = [
    { propertyType: 5 },
    { propertyType: '6' },
    { ilk: 'sale', propertyType: 3 },
    { ilk: 'sale', propertyType: 10 },
    { ilk: 'sale', propertyType: 1, primary: 1 },
    {},
  ]
  for (const kind of kinds) openHousePropertyDetail(house(kind))
  const pages = '/pagesA/house/categoryPage'
  expect(push.mock.calls).toEqual([
    [`${pages}/rent/detail`, { id: 7 }],
    [`${pages}/office/detail`, { id: 7, type: 'rent' }],
    [`${pages}/used/detail`, { id: 7, type: 'sale' }],
    [`${pages}/office/detail`, { id: 7, type: 'sale' }],
  ])
  expect(toast.mock.calls).toEqual([['新房页面开发中...']])
})
