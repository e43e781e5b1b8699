/** Reads, checks and writes the form for one unit of goods. */
import type { SellerSku } from '@/api/storeGoods'
import type { FormRule } from '@/components/form/formCheck'

/** What has been typed. Units of warehouses have no price for live streams. */
export type UnitForm = Record<
  'skuName' | 'actualStocks' | 'earlyWarningNum' | 'price' | 'weight' | 'volume' | 'partyCode' | 'pic',
  string
> & {
  livePrice?: string
}

export function readUnit(sku: SellerSku, hasLivePrice: boolean): UnitForm {
  const toText = (value: unknown) => String(value ?? '')
  return {
    skuName: toText(sku.skuName),
    actualStocks: toText(sku.actualStocks),
    earlyWarningNum: toText(sku.earlyWarningNum),
    price: toText(sku.price),
    ...(hasLivePrice && { livePrice: toText(sku.livePrice) }),
    weight: toText(sku.weight),
    volume: toText(sku.volume),
    partyCode: toText(sku.partyCode),
    pic: toText(sku.pic),
  }
}

const isAmount = (text: string) => Number(text) >= 0 && Number.isFinite(Number(text))
const isCount = (text: string) => isAmount(text) && Number.isInteger(Number(text))

export const unitRules: readonly FormRule<UnitForm>[] = [
  ['skuName', '请填写规格名称'],
  ['skuName', '请填写规格名称', (name) => !!name.trim()],
  ['actualStocks', '请输入正确的库存量'],
  ['actualStocks', '请输入正确的库存量', isCount],
  ['earlyWarningNum', '请输入正确的预警量'],
  ['earlyWarningNum', '请输入正确的预警量', isCount],
  ['price', '请输入正确的商品价格'],
  ['price', '请输入正确的商品价格', isAmount],
  ['livePrice', '请输入正确的直播价格', isAmount],
  ['weight', '请输入正确的商品重量', isAmount],
  ['volume', '请输入正确的商品体积', isAmount],
]

/** The unit with the values from the form. Fields that the form doesn't show are kept. */
export function writeUnit(sku: SellerSku, { skuName, partyCode, pic, ...typed }: UnitForm): SellerSku {
  const numbers = Object.fromEntries(Object.entries(typed).map(([field, text]) => [field, Number(text)]))
  return {
    ...sku,
    ...numbers,
    skuName,
    partyCode,
    pic,
    stocks: Number(typed.actualStocks),
    changeNum: Number(typed.actualStocks) - Number(sku.actualStocks ?? 0),
    skuId: sku.skuId ?? '',
  }
}
