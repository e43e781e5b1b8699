import { describe, expect, test } from 'vitest'
import { ref } from 'vue'
import type { ProdProp, SellerSku } from '@/api/storeGoods'
import { findError } from '@/components/form/formCheck'
import {
  batchRules,
  buildRows,
  isSkuComplete,
  mallSkuRules,
  readNames,
  readSkuList,
  specificationRules,
  toggleValue,
  toKey,
  warehouseSkuRules,
  writeSkuList,
  type ChosenSpecification,
  type KnownSkus,
  type SkuRules,
} from './skuTable'
import { useSkuTable } from './useSkuTable'

const specification = (propId: number, propName: string, values: Record<number, string>) =>
  ({
    propId,
    propName,
    isColor: 0,
    prodPropValueList: Object.entries(values).map(([valueId, propValue]) => ({ valueId, propValue })),
  }) as unknown as ProdProp
const catalogue = [specification(9, '颜色', { 12: '红', 15: '蓝' }), specification(10, '尺码', { 8: 'M', 100: 'XL' })]
const names = readNames(catalogue)

const sku = (properties: string, values: Partial<SellerSku> = {}): SellerSku => ({
  skuId: 71,
  properties,
  skuName: '旧名',
  price: 10,
  actualStocks: 10,
  stocks: 10,
  earlyWarningNum: 2,
  livePrice: 0,
  livePriceDistribute: 7,
  ...values,
})

function open(skuList: SellerSku[], { isSaved = true, rules = mallSkuRules as SkuRules } = {}) {
  const known: KnownSkus = new Map()
  const table = readSkuList(skuList, isSaved, rules, known)
  /** Taps values such as "9:12". */
  const tap = (...pairs: string[]) => {
    for (const [propId = '', valueId = ''] of pairs.map((pair) => pair.split(':')))
      table.chosen = toggleValue(table.chosen, { propId, valueId })
    table.rows = buildRows(table.chosen, rules, known)
  }
  const write = () => writeSkuList(table.rows, { prodId: isSaved ? 5 : undefined, prodName: '草帽' }, rules, names)
  return { table, tap, write, keys: () => table.rows.map(({ pairs }) => toKey(pairs)) }
}

test('sorts SKUs by ids as numbers, in whatever order the values were tapped', () => {
  const { tap, keys } = open([], { isSaved: false })
  tap('10:100', '10:8', '9:15', '9:12')
  expect(keys()).toEqual(['9:12;10:8;', '9:12;10:100;', '9:15;10:8;', '9:15;10:100;'])
  tap('10:8', '10:100', '9:15', '9:12')
  expect(keys()).toEqual([''])
})

test('saved SKUs keep their values, order and ids, and new combinations start empty', () => {
  const { table, tap, write, keys } = open([sku('9:15;10:8;'), sku('9:12;10:8;', { skuId: 72, skuName: '红中号' })])
  expect(keys()).toEqual(['9:15;10:8;', '9:12;10:8;'])
  table.rows[1]!.info.price = '12'
  tap('10:100')
  expect(write().map(({ properties, skuId, price, skuName }) => [properties, skuId, price, skuName])).toEqual([
    ['9:15;10:8;', 71, '10', '旧名'],
    ['9:15;10:100;', '', '', '蓝XL'],
    ['9:12;10:8;', 72, '12', '红中号'],
    ['9:12;10:100;', '', '', '红XL'],
  ])
})

test('new SKUs keep the price entered for them when another value or specification is tapped', () => {
  const table = useSkuTable(ref(catalogue), mallSkuRules)
  table.toggleValue({ propId: '9', valueId: '15' })
  table.rows.value[0]!.info.price = '12'
  table.toggleValue({ propId: '9', valueId: '12' })
  table.toggleSpecification('10')
  expect(table.rows.value.map(({ info }) => info.price)).toEqual(['', '12'])
})

test('new SKUs get back what was entered for them when a tap is undone', () => {
  const table = useSkuTable(ref(catalogue), mallSkuRules)
  const tap = (propId: string, valueId: string) => table.toggleValue({ propId, valueId })
  tap('9', '15')
  table.rows.value[0]!.info.price = '12'
  for (const [propId, valueId] of [
    ['10', '8'],
    ['9', '15'],
  ] as const) {
    tap(propId, valueId)
    tap(propId, valueId)
    expect(table.rows.value.map(({ info }) => info.price)).toEqual(['12'])
  }
})

test.each([{ properties: '' }, { properties: undefined }])('keeps the only SKU of goods without specifications: %o', (values) => {
  const { table, write } = open([{ ...sku(''), ...values } as SellerSku])
  expect([table.chosen, write()]).toMatchObject([[], [{ skuId: 71, properties: '', price: '10' }]])
})

test('writes a SKU with exactly the fields of its kind of store', () => {
  const [mall] = open([sku('9:12;')]).write()
  expect(mall).toEqual({
    properties: '9:12;', skuId: 71, skuName: '旧名', prodName: '草帽', price: '10', livePrice: '', livePriceDistribute: '7',
    actualStocks: '10', stocks: '10', changeNum: '', earlyWarningNum: '2', weight: '', volume: '', partyCode: '', pic: '',
  }) // prettier-ignore
  const [warehouse] = open([sku('9:12;')], { rules: warehouseSkuRules }).write()
  const { livePrice: _, livePriceDistribute: __, ...others } = mall!
  expect(warehouse).toEqual({ ...others, skuName: '红' })
})

test.each([
  ['saved goods with more stock', true, '15', 5],
  ['saved goods with less stock', true, '4', -6],
  ['saved goods with unchanged stock', true, '10', ''],
  ['new goods', false, '15', '15'],
])('calculates the change of stock for %s', (_, isSaved, actualStocks, changeNum) => {
  const { table, write } = open([sku('9:12;')], { isSaved })
  table.rows[0]!.info.actualStocks = actualStocks
  expect(write()[0]).toMatchObject({ changeNum, actualStocks, stocks: actualStocks })
})

test('keeps SKUs whose values are gone from the catalogue, and lets the seller remove them', () => {
  const { table, tap, write, keys } = open([sku('9:99;', { skuName: '绿' }), sku('9:12;'), sku('44:1;')], { rules: warehouseSkuRules })
  expect(write().map(({ skuName }) => skuName)).toEqual(['绿', '红', '旧名'])
  expect(table.rows.map((row) => names.skuName(row, warehouseSkuRules, '&'))).toEqual(['绿', '红', '旧名'])
  tap('44:1', '9:99')
  expect(keys()).toEqual(['9:12;'])
})

test('the first SKU with a value decides whether the value counts as saved', () => {
  const { table } = open([sku('9:12;10:8;', { skuId: '' }), sku('9:12;10:100;')])
  expect(table.chosen).toEqual<ChosenSpecification[]>([
    { propId: '9', values: [{ valueId: '12', isSaved: false }] },
    {
      propId: '10',
      values: [
        { valueId: '8', isSaved: false },
        { valueId: '100', isSaved: true },
      ],
    },
  ])
})

test.each([
  [{ price: '12.5' }, true],
  [{ price: ' +1e2 ' }, true],
  [{ price: '0x10' }, false],
  [{ price: '1,5' }, false],
  [{ price: '' }, false],
  [{ actualStocks: '' }, false],
  [{ earlyWarningNum: '' }, false],
  [{ livePrice: 'x' }, false],
])('a SKU with %o is complete: %s', (values, isRight) => {
  const info = { actualStocks: '1', earlyWarningNum: '0', price: '1', ...values }
  expect(isSkuComplete({ pairs: [], info }, mallSkuRules)).toBe(isRight)
})

describe('error messages', () => {
  const batch = { actualStocks: '1', earlyWarningNum: '0', price: '.5', livePrice: '1.5' }
  test.each([
    [{}, undefined],
    [{ actualStocks: '-1', price: '' }, '请输入正确的库存量'],
    [{ earlyWarningNum: '' }, '请输入正确的预警量'],
    [{ price: '5.' }, '请输入正确的商品价格'],
    [{ livePrice: '' }, '请输入正确的直播价格'],
  ])('changing several SKUs to %o: %s', (values, message) => {
    expect(findError({ ...batch, ...values }, batchRules(mallSkuRules))?.message).toBe(message)
  })

  test.each([
    ['', '', '规格名称不能为空'],
    ['长'.repeat(101), '', '规格名称长度不能超过100'],
    ['长'.repeat(100), '', undefined],
    ['尺码', '1.5', '规格排序必须为不小于0的整数'],
    ['尺码', '-1', '规格排序必须为不小于0的整数'],
    ['尺码', '99999999', '规格排序不能大于99999999'],
    ['尺码', '99999998', undefined],
  ])('a specification named "%s" with the sort order "%s"', (propName, sort, message) => {
    expect(findError({ propName, sort }, specificationRules)?.message).toBe(message)
  })
})
