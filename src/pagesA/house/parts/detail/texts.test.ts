import { expect, test } from 'vitest'
import type { HouseProperty } from '@/api/houseListings'
import { premisesRows } from './premisesTexts'
import { rentTerms } from './rentTexts'
import { saleRows } from './saleTexts'

const house = (fields: Partial<HouseProperty>): HouseProperty => ({ id: 7, ilk: 'rent', ...fields })
const read = (rows: ReturnType<typeof premisesRows>) => rows.flat().map((fact) => fact.join(' '))

test('leaves out missing values, but shows zeros', () => {
  expect(read(premisesRows(house({ propertyType: 6, propertiesRent: { depositMonth: 0, payMonth: 6, waterBill: 0 } })))).toEqual([
    '楼层 ',
    '支付 押0付6',
    '租期 起租期0个月 , 免租期0个月',
    '费用 水费0元/吨',
  ])
  const office = { efficiencyRate: 70, split: 1, register: 1, isIncludePropertyFee: 2 } as const
  expect(
    read(premisesRows(house({ propertyType: 7, decoration: 1, propertiesExt: office, propertiesRent: { depositMonth: 2, payMonth: 1 } }))),
  ).toEqual([
    '楼层 ',
    '装修 精装',
    '得房率 70%',
    '注册 可注册',
    '分割 可分割',
    '支付 押2付1',
    '物业费 不含有',
    '租期 起租期0个月 , 免租期0个月',
  ])
  expect(read(saleRows(house({ ilk: 'sale', floor: 3, propertiesSale: { ownershipTerm: 0 } })))).toEqual(
    expect.arrayContaining(['楼层 3层', '年代 0年']),
  )
  expect(rentTerms(house({ propertiesRent: { payMonth: 6 } }))).toMatchObject({ 付款方式: '6个月付' })
})
