/** Rules for the pages of the selling wizard. Saved cars may have numbers where the form has strings. */
import type { Amount } from '@/api/values'
import type { FormRule } from '@/components/form/formCheck'
import { formatDate, normaliseDate } from '@/core/dates'
import type { CarDraft } from './draft'

type Rule = FormRule<CarDraft>

const textRules = (field: 'vin' | 'carNumber' | 'brandName' | 'series' | 'year' | 'color', name: string, maxLength = 30): Rule[] => [
  [field, `请输入${name}`],
  [field, `${name}不得超过${maxLength}个字符`, (value: string) => value.length <= maxLength],
]

export const basicRules: Rule[] = [
  ...textRules('vin', 'VIN码'),
  ...textRules('carNumber', '车牌号'),
  ...textRules('brandName', '品牌'),
  ...textRules('series', '车系', 50),
  ...textRules('year', '年款'),
  ...textRules('color', '颜色'),
  ['seats', '请输入座位数且座位数不能为0'],
  ['seats', '请输入座位数且座位数不能为0', (seats: Amount) => String(seats) !== '0'],
  ['seats', '座位数格式不正确', (seats: Amount) => /^[1-9]\d*$/.test(String(seats).trim())],
  ['seats', '座位数不得超过10000', (seats: Amount) => Number(seats) <= 10000],
  ['transmission', '请选择变速箱类型'],
  ['fuelType', '请选择燃料类型'],
  ['structure', '请选择车身结构'],
]

const isCalendarDate = (date: string) => !!normaliseDate(date)
const isPastOrToday = (date: string) => isCalendarDate(date) && normaliseDate(date) <= formatDate(Date.now())

export const hasChangedOwner = ({ transfers }: Pick<CarDraft, 'transfers'>) => Number(transfers) > 0

export const historyRules = (car: CarDraft): Rule[] => [
  ['firstRegist', '请选择首次上牌时间'],
  ['firstRegist', '首次上牌时间格式不正确，请重新选择', (date: string) => isPastOrToday(date)],
  ['registEare', '请选择上牌地'],
  ['mileage', '请输入当前里程数'],
  ['mileage', '当前里程数格式不正确', (mileage: Amount) => /^\d+(\.\d+)?$/.test(String(mileage).trim())],
  ['mileageImg', '请上传当前里程图'],
  ['transfers', '请输入过户次数'],
  ...(hasChangedOwner(car) ? lastTransferRules : []),
  ['strongInsuranceTime', '请选择交强险过期时间'],
  ['strongInsuranceTime', '交强险过期时间格式不正确，请重新选择', isCalendarDate],
  ['accident', '请选择事故记录'],
]

const lastTransferRules: Rule[] = [
  ['lastTransfers', '请选择上次过户时间'],
  ['lastTransfers', '上次过户时间格式不正确，请重新选择', (date: string) => isPastOrToday(date)],
]

export const mediaRules: Rule[] = [
  ['serviceHistory', '请选择维保习惯'],
  ['carImg', '请上传车辆照片'],
  ['carVideo', '请上传车辆视频'],
  ['carCover', '请上传车辆视频封面'],
]

export const priceRules: Rule[] = [
  ['price', '请输入车辆价格'],
  // A saved 0 means that no price was set. A typed "0" is a valid price.
  ['price', '请输入车辆价格', (price: Amount) => price !== 0],
  ['price', '车辆价格格式不正确', (price: Amount) => String(price).trim() !== '' && Number(price) >= 0 && Number.isFinite(Number(price))],
  ['bargaining', '请选择议价方式'],
]
