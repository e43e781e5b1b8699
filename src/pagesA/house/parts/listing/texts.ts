/** Texts about listings, shared by lists, details pages and forms. */
import type { HouseLayout, HouseListingKey, HouseProperty } from '@/api/houseListings'
import type { Amount } from '@/api/values'
import { readJsonList } from '@/core/jsonText'
import { divideDecimal, multiplyDecimal } from '@/core/money'

type Code = Amount | null | undefined

const UNKNOWN = '未知类型'

export const propertyTypes = ['普通住宅', '公寓', '别墅', '平房', '商住楼', '商铺', '写字楼', '厂房', '仓库', '车位', '土地'] as const
const decorations = ['精装', '简装', '毛坯'] as const

/** "76.5㎡", or an empty text if the figure is 0 or missing. */
export const withUnit = (figure: Code, unit: string) => (Number(figure) ? `${figure}${unit}` : '')

/** Codes start at 1. */
const nameOf = (names: readonly string[], code: Code) => names[Number(code) - 1]

/** Property types up to this code are homes, all others commercial premises. */
const LAST_HOME = 5
export const isHome = ({ propertyType }: Pick<HouseProperty, 'propertyType'>) => Number(propertyType ?? 0) <= LAST_HOME

export const housePropertyTypeName = (code: Code) => nameOf(propertyTypes, code) ?? UNKNOWN
export const houseDecorationName = (code: Code) => nameOf(decorations, code) ?? ''
export const houseDecorationLabel = (code: Code) => nameOf(decorations, code) ?? UNKNOWN

export const premisesTypes = {
  storeType: ['商业街店铺', '写字楼配套', '社区底商', '临街门面', '档口摊位', '购物百货中心', '其他'],
  officeType: ['甲级写字楼', '乙级写字楼', '丙级写字楼', '商业综合体', '商务公寓', '商务酒店'],
  warehouseType: ['立体库', '坡道库', '楼库', '高台库', '地下库', '平库', '气体库', '其他'],
  parkingType: ['露天', '地上', '地下'],
  landType: ['农业用地', '住宅用地', '商业用地', '工业用地', '其他'],
} as const

/** Type of shop, office and so on. Empty for homes and factories. */
export function houseSubTypeLabel({ propertiesExt }: Pick<HouseProperty, 'propertiesExt'>): string {
  const fields = Object.keys(premisesTypes) as (keyof typeof premisesTypes)[]
  const field = fields.find((name) => propertiesExt?.[name] && Number(propertiesExt[name]) !== 0)
  return field ? (nameOf(premisesTypes[field], propertiesExt![field]) ?? UNKNOWN) : ''
}

type Rooms = Pick<HouseLayout, 'room' | 'living' | 'bath'>

/** "3室2厅1卫", without parts that are 0 or missing. */
export const formatHouseLayout = ({ room, living, bath }: Rooms) =>
  [`${room}室`, `${living}厅`, `${bath}卫`].filter((part) => parseFloat(part) > 0).join('')

/** The same for forms: "3房2厅1卫", or "请选择" if nothing is chosen. */
export const formatHouseLayoutChoice = ({ room, living, bath }: Rooms) =>
  Number(room) > 0 ? `${room}房${living || 0}厅${bath || 0}卫` : '请选择'

/** Yuan as "150万". */
export const formatHousePriceWan = (amount: Code) => `${multiplyDecimal(amount, 0.0001, 4)}万`

/** Second line of a card. Missing values are left out. */
export function houseListingSummary(house: HouseProperty): string {
  const { ilk, propertyType, propertiesLayout, propertiesExt } = house
  const parts = isHome(house)
    ? [propertiesLayout && formatHouseLayout(propertiesLayout), withUnit(propertiesLayout?.areaSize, '㎡'), propertiesLayout?.orientation]
    : [ilk === 'sale' ? '出售' : '出租', withUnit(propertiesExt?.areaSize, '㎡'), housePropertyTypeName(propertyType)]
  return parts.filter(Boolean).join(' | ')
}

export const housePrice = ({ ilk, price }: Pick<HouseProperty, 'ilk' | 'price'>) =>
  ilk === 'sale' ? { amount: formatHousePriceWan(price), unit: '元' } : { amount: `${price ?? ''}`, unit: '元/月' }

/** Yuan per square metre and day, with two decimals. */
export const houseDailyRentPerSquareMetre = ({ price, propertiesExt }: HouseProperty) =>
  multiplyDecimal(divideDecimal(divideDecimal(price, 30), propertiesExt?.areaSize), 1, 2).toFixed(2)

export const formatHouseLeaseTerms = ({ propertiesRent }: HouseProperty) =>
  `起租期${propertiesRent?.leaseTerm || 0}个月 , 免租期${propertiesRent?.rentFreePeriod || 0}个月`

export function formatHouseUtilityPrices({ propertiesRent }: HouseProperty): string {
  const { electricityBill = '', waterBill = '' } = propertiesRent ?? {}
  return [electricityBill !== '' && `电费${electricityBill}元/度`, waterBill !== '' && `水费${waterBill}元/吨`].filter(Boolean).join(' , ')
}

/** A missing measure leaves its place empty. */
export function formatHouseShopDimensions({ propertiesExt = {} }: HouseProperty): string {
  const measures = { 面宽: propertiesExt.frontage, 层高: propertiesExt.floorHeight, 进深: propertiesExt.depth }
  return Object.entries(measures)
    .map(([name, metres]) => (Number(metres) ? `${name}${metres}米` : ''))
    .join(' , ')
}

export const houseTips = ({ houseTipList }: Pick<HouseProperty, 'houseTipList'>) => readJsonList<string>(houseTipList)

/** A home for rent and one for sale may have the same id. */
export const houseKey = ({ id, ilk }: HouseListingKey) => `${ilk} ${id}`

/** Texts for a listing's `status`, by code. */
const states = [
  { text: '审核失败', color: 'var(--alert)' },
  { text: '待审核', color: 'var(--warning)' },
  { text: '展示中', color: 'var(--link)' },
  { text: '已出租', color: 'var(--text-light)' },
  { text: '已售出', color: 'var(--text-light)' },
  { text: '下架', color: 'var(--text-light)' },
] as const

export const houseState = ({ status }: Pick<HouseProperty, 'status'>) =>
  (status == null ? undefined : states[Number(status)]) ?? { text: '', color: 'var(--text-light)' }
