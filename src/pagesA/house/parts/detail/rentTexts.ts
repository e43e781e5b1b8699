/** A home to let, in words. */
import type { HouseProperty } from '@/api/houseListings'
import { formatHouseLayout, measured } from '../listing/texts'

const rhythms = ['月', '季', '年']

export function rentFacts({ propertiesRent, propertiesLayout = {}, floor }: HouseProperty) {
  const { areaSize, orientation } = propertiesLayout
  return {
    [Number(propertiesRent?.rentalType) === 1 ? '整租' : '合租']: formatHouseLayout(propertiesLayout),
    面积: measured(areaSize, '㎡'),
    朝向: orientation,
    楼层: measured(floor, '层'),
  }
}

/** What the tenant pays, and when it can begin. */
export function rentTerms({ propertiesRent = {}, price, managementFee, moveInDate, viewHouseTimeText }: HouseProperty) {
  const { paymentCycle, payMonth, deposit, waterBill, electricityBill, leaseTerm } = propertiesRent
  // Not every rhythm has a word.
  const rhythm = rhythms[Number(paymentCycle) - 1] ?? measured(payMonth, '个月')
  const bills = [waterBill != null && `${waterBill}元/吨`, electricityBill != null && `${electricityBill}元/度`]
  return {
    付款方式: `${rhythm}付`,
    租金: price,
    押金: deposit,
    物业费: `${managementFee ?? 0}/季`,
    水电费说明: bills.filter(Boolean).join('；'),
    ...(Number(leaseTerm) && { 最短租期: `${leaseTerm}个月` }),
    入住时间: moveInDate || '随时',
    ...(viewHouseTimeText && { 看房时间: viewHouseTimeText }),
  }
}
