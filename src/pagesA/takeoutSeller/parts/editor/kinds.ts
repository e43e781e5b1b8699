/** What differs between the editors for dishes (restaurants) and medicine (pharmacies). */
import type { FormRule } from '@/components/form/formCheck'
import type { EditedProd } from './draft'

type CheckedProd = Required<EditedProd>

export interface ProdKind {
  /** What its texts call the goods. */
  noun: '商品' | '药品'
  /** The status with which goods are submitted. */
  status: 1 | 3
  blank: () => EditedProd
  rules: readonly FormRule<CheckedProd>[]
}

const blank = (): EditedProd => ({
  prodId: '',
  prodName: '',
  pic: '',
  imgs: '',
  skuList: [],
  qmProdDetailsDescriptionList: [],
  price: null,
  totalStocks: null,
  offlineVerification: 0,
  storeDeliveryId: '',
})

const isNumber = (value: unknown) => Number.isFinite(Number(value))
const isLongEnough = (name: unknown) => String(name).trim().length >= 3 && String(name).length <= 50

const commonRules = (noun: ProdKind['noun']): FormRule<CheckedProd>[] => [
  ['prodName', `请输入${noun}名称`],
  ['prodName', `${noun}名称长度在3-50个字符之间`, isLongEnough],
  ['shopCategoryIds', `请选择${noun}分类`],
  ['imgs', `请上传${noun}图`],
  ['skuList', `请选择${noun}规格`],
  ['qmProdDetailsDescriptionList', `请选择${noun}详情`],
  ['price', `请输入${noun}价格`],
  ['price', `请输入${noun}价格`, isNumber],
  ['totalStocks', `请输入${noun}库存`],
  ['totalStocks', `请输入${noun}库存`, isNumber],
  ['packFee', '请输入打包费'],
  ['packFee', '请输入打包费', isNumber],
]

export const dish: ProdKind = {
  noun: '商品',
  status: 3,
  blank: () => ({ ...blank(), categoryId: '' }),
  rules: [
    ...commonRules('商品'),
    ['totalStocks', '商品库存数量只能在0-1000000000之间', (stocks) => !isNumber(stocks) || (Number(stocks) > 0 && Number(stocks) < 1e9)],
  ],
}

export const medicine: ProdKind = {
  noun: '药品',
  status: 1,
  blank: () => ({ ...blank(), medicineType: '2', content: '' }),
  rules: [
    ...commonRules('药品'),
    ['content', '请选择药品说明'],
    ['storeDeliveryId', '请选择配送费'],
    // The server sends 0 if there is none.
    ['storeDeliveryId', '请选择配送费', (id) => Number(id) > 0],
  ],
}
