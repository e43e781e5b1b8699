/**
 * The rules of a table with one SKU for each combination of specification values. A SKU is identified by its key, such as
 * "3:12;7:40;", which pairs the id of each specification with that of its value.
 */
import type { ProdProp, SellerSku } from '@/api/storeGoods'
import type { FormRule } from '@/components/form/formCheck'
import type { Id } from '@/core/request'

export interface PropertyPair {
  propId: string
  valueId: string
}

export interface ChosenValue {
  valueId: string
  /** Whether saved SKUs use this value. */
  isSaved?: boolean
}

/** A specification with the values selected for the goods. */
export interface ChosenSpecification {
  propId: string
  values: ChosenValue[]
}

type TextField =
  | 'actualStocks' | 'earlyWarningNum' | 'price' | 'livePrice' | 'livePriceDistribute' | 'weight' | 'volume' | 'partyCode' | 'pic' // prettier-ignore

/** What has been entered for a SKU, as text. */
export type SkuInfo = { [Field in TextField]?: string } & {
  /** The stock when the row was read. */
  stocks?: string
  skuName?: string
}

export interface SkuRow {
  pairs: PropertyPair[]
  info: SkuInfo
  skuId?: Id
}

/** Which fields the SKUs of a kind of goods have, and how they are saved. */
export interface SkuRules {
  fields: readonly TextField[]
  required: readonly TextField[]
  /** Whether a SKU keeps a name given by the seller. */
  keepsNames: boolean
  /** Whether a SKU is sent with the change of its stock. */
  sendsStockChange: boolean
}

const common = ['actualStocks', 'earlyWarningNum', 'price', 'weight', 'volume', 'partyCode', 'pic'] as const
const required = ['actualStocks', 'earlyWarningNum', 'price'] as const
export const mallSkuRules: SkuRules = {
  fields: [...common, 'livePrice', 'livePriceDistribute'],
  required,
  keepsNames: true,
  sendsStockChange: true,
}
export const warehouseSkuRules: SkuRules = { fields: common, required, keepsNames: false, sendsStockChange: true }
export const takeoutSkuRules: SkuRules = { fields: common, required: ['actualStocks', 'price'], keepsNames: false, sendsStockChange: false }

/** Ids sort as numbers: 9 comes before 10. */
const byNumber = (a: Id, b: Id) => Number(a) - Number(b)

export const toKey = (pairs: readonly PropertyPair[]) => pairs.map(({ propId, valueId }) => `${propId}:${valueId};`).join('')

const readKey = (properties: string): PropertyPair[] =>
  properties.split(';').flatMap((text) => {
    const [propId, valueId] = text.split(':').filter(Boolean)
    return propId && valueId ? [{ propId, valueId }] : []
  })

/** All SKUs that the table has had so far, by key. A combination that is selected again gets its values back. */
export type KnownSkus = Map<string, Pick<SkuRow, 'info' | 'skuId'>>

/** Fields in which 0 means that nothing was entered. */
const fieldsBlankAtZero = new Set<TextField>(['livePrice', 'livePriceDistribute', 'weight', 'volume'])

/** Reads the rows and the selected values from the goods, and adds their SKUs to `known`. */
export function readSkuList(skuList: readonly SellerSku[] | undefined, isSaved: boolean, { fields }: SkuRules, known: KnownSkus) {
  const chosen: ChosenSpecification[] = []
  const rows = (skuList ?? []).map((sku): SkuRow => {
    const toText = (field: TextField) => (fieldsBlankAtZero.has(field) && !Number(sku[field]) ? '' : String(sku[field] ?? ''))
    const info: SkuInfo = Object.fromEntries(fields.map((field) => [field, toText(field)]))
    Object.assign(info, { stocks: String(sku.stocks ?? ''), skuName: sku.skuName })
    const unit = { info, skuId: isSaved ? sku.skuId : '' }
    // Goods without specifications have a single SKU, for which some servers omit this field.
    const { properties = '' } = sku
    known.set(properties, unit)

    const pairs = readKey(properties)
    for (const { propId, valueId } of pairs) {
      let specification = chosen.find((other) => other.propId === propId)
      if (!specification) chosen.push((specification = { propId, values: [] }))
      if (!specification.values.some((value) => value.valueId === valueId)) specification.values.push({ valueId, isSaved: !!sku.skuId })
    }
    return { pairs, ...unit }
  })
  return { rows, chosen }
}

/**
 * What the table shows of stored SKUs, to detect changes: saving it writes them in another format, and some names without their
 * spaces, even if nothing was changed.
 */
export const readEntries = (skuList: readonly SellerSku[] | undefined, rules: SkuRules) =>
  readSkuList(skuList, true, rules, new Map()).rows.map(({ pairs, info }) => ({
    pairs,
    ...info,
    skuName: info.skuName?.replaceAll(' ', ''),
  }))

/** Selects a value, or clears it. */
export function toggleValue(chosen: readonly ChosenSpecification[], { propId, valueId }: PropertyPair): ChosenSpecification[] {
  const values = chosen.find((specification) => specification.propId === propId)?.values ?? []
  const left = values.filter((value) => value.valueId !== valueId)
  const changed = left.length < values.length ? left : [...values, { valueId }].sort((a, b) => byNumber(a.valueId, b.valueId))
  const others = chosen.filter((specification) => specification.propId !== propId)
  return (changed.length ? [...others, { propId, values: changed }] : others).sort((a, b) => byNumber(a.propId, b.propId))
}

/** Builds a row for every combination of the selected values; the first specification changes slowest. New rows start empty. */
export function buildRows(chosen: readonly ChosenSpecification[], { fields }: SkuRules, known: KnownSkus): SkuRow[] {
  const combinations = [...chosen]
    .sort((a, b) => byNumber(a.propId, b.propId))
    .reduce<PropertyPair[][]>(
      (rows, { propId, values }) => rows.flatMap((row) => values.map(({ valueId }) => [...row, { propId, valueId }])),
      [[]],
    )
  return combinations.map((pairs) => ({
    pairs,
    ...(known.get(toKey(pairs)) ?? { info: Object.fromEntries(fields.map((field) => [field, ''])) }),
  }))
}

const DELETED = '已删除'

/** The names of specifications and values in the store's catalogue. Goods may still use some that are gone from it. */
export function readNames(catalogue: readonly ProdProp[]) {
  const specifications = new Map(
    // A new specification may come without its list of values.
    catalogue.map(({ prodPropValueList = [], ...others }): [string, ProdProp] => [String(others.propId), { ...others, prodPropValueList }]),
  )
  const values = new Map(
    [...specifications.values()].flatMap(({ propId, prodPropValueList }) =>
      prodPropValueList.map(
        ({ valueId, propValue }) => [toKey([{ propId: String(propId), valueId: String(valueId) }]), propValue] as const,
      ),
    ),
  )
  const has = (pair: PropertyPair) => values.has(toKey([pair]))
  const nameOf = (pair: PropertyPair) => values.get(toKey([pair])) ?? DELETED
  return {
    specification: (propId: string) => specifications.get(propId),
    specificationName: (propId: string) => specifications.get(propId)?.propName ?? DELETED,
    has,
    value: nameOf,
    /** "红&XL" on the screen, "红XL" as the name of the SKU. */
    skuName({ pairs, info }: SkuRow, { keepsNames }: SkuRules, separator = '') {
      // The stored name is used for goods without specifications, and when a value is gone from the catalogue.
      return ((keepsNames || !pairs.length || !pairs.every(has)) && info.skuName) || pairs.map(nameOf).join(separator)
    },
  }
}
export type Names = ReturnType<typeof readNames>

/** The change of stock. For new goods, this is the whole stock. */
function stockChange({ actualStocks = '', stocks }: SkuInfo, isSaved: boolean): string | number {
  return isSaved ? Number(actualStocks) - Number(stocks) || '' : actualStocks
}

/** Converts the table to the `skuList` of the goods. */
export function writeSkuList(
  rows: readonly SkuRow[],
  goods: { prodId?: Id; prodName?: string },
  rules: SkuRules,
  names: Names,
): SellerSku[] {
  return rows.map((row) => {
    const { pairs, info, skuId = '' } = row
    const entered = Object.fromEntries(rules.fields.map((field) => [field, info[field] ?? ''])) as Pick<
      SellerSku,
      'price' | 'actualStocks' | 'earlyWarningNum'
    >
    return {
      ...entered,
      properties: toKey(pairs),
      stocks: entered.actualStocks,
      ...(rules.sendsStockChange && { changeNum: stockChange(info, !!goods.prodId) }),
      skuName: names.skuName(row, rules),
      prodName: goods.prodName,
      skuId,
    }
  })
}

const isDecimal = (text = '') => /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i.test(text) && Number.isFinite(Number(text))

/** Whether everything that a SKU needs has been entered and is valid. */
export const isSkuComplete = ({ info }: SkuRow, { fields, required }: SkuRules) =>
  required.every((field) => info[field]) &&
  fields.every(
    (field) => !['price', 'livePrice', 'livePriceDistribute', 'weight'].includes(field) || !info[field] || isDecimal(info[field]),
  )

/** The values that can be set for several SKUs at once. */
export interface BatchForm {
  actualStocks: string
  earlyWarningNum: string
  price: string
  livePrice?: string
}

const isCount = (text: string) => /^\d+$/.test(text)
/** Accepts ".5", but not "5.". */
const isPrice = (text: string) => /^\d*\.?\d+$/.test(text)

const batchRule = (field: keyof BatchForm, message: string, isRight: (text: string) => boolean): FormRule<BatchForm>[] => [
  [field, message],
  [field, message, isRight],
]
const commonBatchRules = [
  ...batchRule('actualStocks', '请输入正确的库存量', isCount),
  ...batchRule('earlyWarningNum', '请输入正确的预警量', isCount),
  ...batchRule('price', '请输入正确的商品价格', isPrice),
]
export const batchRules = ({ fields }: SkuRules): FormRule<BatchForm>[] => [
  ...commonBatchRules,
  ...(fields.includes('livePrice') ? batchRule('livePrice', '请输入正确的直播价格', isPrice) : []),
]

export interface SpecificationForm {
  propName: string
  /** An empty text stands for 0. */
  sort: string
}
export const specificationRules: FormRule<SpecificationForm>[] = [
  ['propName', '规格名称不能为空'],
  ['propName', '规格名称长度不能超过100', (name) => name.length <= 100],
  ['sort', '规格排序必须为不小于0的整数', (sort) => Number.isInteger(Number(sort)) && Number(sort) >= 0],
  ['sort', '规格排序不能大于99999999', (sort) => Number(sort) < 99999999],
]

export const valueRules: FormRule<{ propValue: string }>[] = [
  ['propValue', '规格值名称不能为空'],
  ['propValue', '规格值名称长度不能超过100', (value) => value.length <= 100],
]
