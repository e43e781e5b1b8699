import { expect, test } from 'vitest'
import { findError, type FormRule } from '@/components/form/formCheck'
import { buildingForm } from '../forms/buildingForm'
import { rentForm } from '../forms/rentForm'
import { roomForm } from '../forms/roomForm'
import { sellForm } from '../forms/sellForm'
import { transferForm } from '../forms/transferForm'
import { newBuildingDraft, newRentDraft, newRoomDraft, type BuildingDraft } from '../listingDraft'
import { houseFacilityTable, houseTipTable, toTagGroups } from '../options'
import { defaultTemplate, hasInvalidSlot, slotsOf } from '../viewingTime/templates'
import type { AnyFields } from './fields'
import { DELETE, pressKey } from './numberPad'

test.each([
  ['09:00', '10:00', false],
  ['22:00', '00:00', false],
  ['13:00', '10:00', true],
  ['13:00', '13:00', true],
])('a viewing time from %s to %s has an invalid end: %s', (startTime, endTime, isInvalid) => {
  const template = defaultTemplate()
  const [workdays] = template.dayTypeList
  Object.assign(slotsOf(workdays!)[0]!, { startTime, endTime })
  expect(hasInvalidSlot(template)).toBe(false)
  workdays!.timeTypeIndex = 0
  expect(hasInvalidSlot(template)).toBe(isInvalid)
})

test.each([
  [12, '15', '12'],
  [12, '03', '3'],
  [99, '995', '99'],
  [999, '1234', '999'],
  [999, '1.257', '1.25'],
  [999, '..5', '0.5'],
  [999, '12.', '12.'],
  [12, '12<', '1'],
  [12, '1<', ''],
  [999, '.<', ''],
])('with a maximum of %i the keys %s give "%s"', (max, keys, figure) => {
  expect([...keys].reduce((text, key) => pressKey(text, key === '<' ? DELETE : key, max), '')).toBe(figure)
})

const filled = {
  ...newRentDraft(),
  title: '阳光房',
  areaString: ['浙江省', '杭州市', '西湖区'],
  communityName: '金桂苑',
  areaSize: '88',
  room: 1,
  orientation: '东',
  moveInTime: { id: 1 as const },
  rent: '5200',
  managementFee: '360',
  waterBill: '3.1',
  electricityBill: '0.56',
  depositMonth: '0',
  minRentTime: 1,
  houseTipList: toTagGroups(houseTipTable[1], ['近地铁']),
  houseImgList: ['/a.png'],
}
test.each([
  [{}, undefined],
  [{ managementFee: '0' }, '请输入物业费'],
  [{ room: 0, orientation: undefined }, '请选择户型'],
  [{ floor: '6', totalFloor: '6' }, undefined],
  [{ floor: '30', totalFloor: '6' }, '所在楼层不能高于总楼层'],
  [{ houseTipList: toTagGroups(houseTipTable[1]), houseImgList: [] }, '请选择房源标签'],
  [{ houseImgList: [] }, '请上传房源图片'],
])('a flat for rent with %j gives the message: %s', (changes, message) => {
  expect(findError({ ...filled, ...changes }, rentForm.rules)?.message).toBe(message)
})

const premises = {
  title: '转角的花店',
  areaString: ['浙江省', '杭州市', '西湖区'],
  address: '桂花路8号',
  areaSize: '45',
  rent: '6500',
  depositMonth: '0',
  houseFacilityList: toTagGroups(houseFacilityTable[2], ['上水']),
  houseTipList: toTagGroups(houseTipTable[4], ['近地铁']),
  houseImgList: ['/a.png'],
}
const shop = { storeType: 4, isTransferId: 2, waterBill: '4', electricityBill: '0.9' } as const
const office = { officeType: 5, decoration: 2, efficiencyRate: '70', isSplit: 1, isRegister: 2 } as const
test.each<[BuildingDraft['type'], Partial<BuildingDraft>, string | undefined]>([
  ['rentShop', { storeInfo: shop }, undefined],
  ['rentShop', { rent: '0', storeInfo: shop }, '请输入有效的租金'],
  ['rentShop', { storeInfo: { ...shop, floor: '12', totalFloor: '4' } }, '所在楼层不能高于总楼层'],
  ['rentShop', { storeInfo: { ...shop, isTransferId: 1, waterBill: '' } }, '请输入转让费'],
  ['sellShop', { rent: undefined, depositMonth: undefined, storeInfo: { ...shop, waterBill: '' } }, '请输入有效的售价'],
  ['rentoffice', { officeInfo: office }, '请选择是否含物业费'],
  ['selloffice', { officeInfo: { ...office, price: '300' } }, undefined],
])('a %s form with %j gives the message: %s', (type, changes, message) => {
  const draft = { ...newBuildingDraft(type), ...premises, ...changes }
  const part = type.endsWith('Shop') ? draft.storeInfo : draft.officeInfo
  expect(findError({ ...draft, ...part }, buildingForm(draft).rules as FormRule<object>[])?.message).toBe(message)
})

const building = (type: BuildingDraft['type']) => buildingForm({ ...newBuildingDraft(type), storeInfo: { isTransferId: 1 } })
test.each<[string, AnyFields]>([
  ['a home for rent', rentForm],
  ['a home for sale', sellForm],
  ['a room', roomForm(newRoomDraft())],
  ['a business', transferForm],
  ['a shop for rent', building('rentShop')],
  ['a shop for sale', building('sellShop')],
  ['an office for rent', building('rentoffice')],
  ['an office for sale', building('selloffice')],
])('the form for %s has a rule for every required row', (_, { cards, rules }) => {
  const required = cards.flatMap(({ rows }) => rows.filter((row) => row.required).map(({ name }) => name))
  // `isTransferId` has a default value, and a home may have no facilities.
  const asked = ['isTransferId', 'houseFacilityList', ...rules.map(([name]) => name)]
  expect(required.filter((name) => !asked.includes(name))).toEqual([])
})
