import type { MerchantService, SellerGoods, SellerSku } from '@/api/storeGoods'
import type { FormRule } from '@/components/form/formCheck'
import { isSameId } from '@/core/request'

type CheckedGoods = Required<SellerGoods>

const isNumber = (value: unknown) => Number.isFinite(Number(value))

const basicRules: FormRule<CheckedGoods>[] = [
  ['prodName', '请输入商品名称'],
  ['prodName', '商品名称长度在3-50个字符之间', (name: string) => name.trim().length >= 3 && name.length <= 50],
  ['categoryName', '请选择商品分类'],
  ['skuList', '请选择商品规格'],
  // A seller can leave the SKU table half filled in.
  [
    'skuList',
    '请完整且正确地填写规格配置信息！',
    (units: SellerSku[]) => units.every(({ price, actualStocks }) => price !== '' && actualStocks !== ''),
  ],
]
const priceRules: FormRule<CheckedGoods>[] = [
  ['price', '请输入商品价格'],
  ['price', '请输入商品价格', isNumber],
  ['totalStocks', '请输入商品库存'],
  ['totalStocks', '商品库存数量只能在0-1000000000之间', (stocks: unknown) => Number(stocks) > 0 && Number(stocks) < 1e9],
]

/** What goods need before they can be saved. */
export const mallGoodsRules: FormRule<CheckedGoods>[] = [
  ...basicRules,
  ['address', '请选择发货地址'],
  ...priceRules,
  ['commissionRatio', '请输入分销佣金'],
  ['commissionRatio', '请输入分销佣金', isNumber],
]
export const warehouseGoodsRules = [...basicRules, ...priceRules]

/** The error if a commission, in percent, exceeds the maximum of its category; empty otherwise. */
export const findCommissionError = (ratio: unknown, highest: number | string | null) =>
  highest !== null && highest !== '' && Number(ratio) > Number(highest) ? `商品分销佣金不得超过${highest}%` : ''

/** The price range of the SKUs, such as "¥88" or "¥88-¥108"; undefined while none has a price. */
export function priceRange(units: readonly Pick<SellerSku, 'price'>[] | undefined): string | undefined {
  const prices = (units ?? []).map(({ price }) => Number(price)).filter(Boolean)
  const ends = new Set([Math.min(...prices), Math.max(...prices)])
  return prices.length ? [...ends].map((price) => `¥${price}`).join('-') : undefined
}

/** The names of promised services, from their ids. */
export const promiseNames = (ids: string | null | undefined, services: readonly MerchantService[]) =>
  (ids ?? '')
    .split(',')
    .flatMap((id) => services.find((service) => isSameId(service.id, id))?.serveName ?? [])
    .join('、')
