/** Texts about homes for rent. */
import type { HouseProperty } from '@/api/houseListings'
import { formatHouseLayout, withUnit } from '../listing/texts'

const paymentPeriods = ['月', '季', '年']

export function rentFacts({ propertiesRent, propertiesLayout = {}, floor }: HouseProperty) {
  const { areaSize, orientation } = propertiesLayout
  return {
    [Number(propertiesRent?.rentalType) === 1 ? '整租' : '合租']: formatHouseLayout(propertiesLayout),
    面积: withUnit(areaSize, '㎡'),
    朝向: orientation,
    楼层: withUnit(floor, '层'),
  }
}

/** Payment terms, and when the tenant can move in. */
export function rentTerms({ propertiesRent = {}, price, managementFee, moveInDate, viewHouseTimeText }: HouseProperty) {
  const { paymentCycle, payMonth, deposit, waterBill, electricityBill, leaseTerm } = propertiesRent
  // Payment periods other than month, quarter and year are given in months.
  const paymentPeriod = paymentPeriods[Number(paymentCycle) - 1] ?? withUnit(payMonth, '个月')
  const bills = [waterBill != null && `${waterBill}元/吨`, electricityBill != null && `${electricityBill}元/度`]
  return {
    付款方式: `${paymentPeriod}付`,
    租金: price,
    押金: deposit,
    物业费: `${managementFee ?? 0}/季`,
    水电费说明: bills.filter(Boolean).join('；'),
    ...(Number(leaseTerm) && { 最短租期: `${leaseTerm}个月` }),
    入住时间: moveInDate || '随时',
    ...(viewHouseTimeText && { 看房时间: viewHouseTimeText }),
  }
}
