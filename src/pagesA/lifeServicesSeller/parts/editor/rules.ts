import type { LifeStoreProduct } from '@/api/lifeStoreGoods'
import type { FormRule } from '@/components/form/formCheck'

type Rule = FormRule<LifeStoreProduct>

const MOST = 1_000_000_000

const isPositive = (value: unknown) => Number(value) > 0 && Number(value) < Infinity
const isPositiveWhole = (value: unknown) => /^\d+$/.test(String(value).trim()) && Number(value) > 0
const isFewEnough = (value: unknown) => Number(value) <= MOST

/** Servers send 0 for what has not been filled in. */
const needs = (field: string, message: string): Rule[] => [
  [field, message],
  [field, message, (value) => value !== 0],
]
const needsCount = (field: string, missing: string, tooMany: string): Rule[] => [
  [field, missing],
  [field, missing, isPositiveWhole],
  [field, tooMany, isFewEnough],
]

/** What a service needs before it is handed in. */
export const serviceRules: readonly Rule[] = [
  ['prodName', '商品名称不能为空'],
  ['imgs', '请至少上传一张商品主图'],
  ...needs('categoryId', '请选择商品分类'),
  ...needs('shopCategoryIds', '请选择商品店内分类'),
  ...needs('serviceType', '请选择商品服务类型'),
  ['brief', '请上传商品详情图'],
  ['qmProdDetailsDescriptionList', '请输入商品详情说明'],
  ['price', '请输入商品价格'],
  ['price', '请输入商品价格', isPositive],
  ...needsCount('totalStocks', '请输入正确的商品库存', '商品库存数量只能在0-1000000000之间'),
  ...needs('validDay', '请输入商品使用有效期'),
  ...needs('storeAppointmentId', '请设置商品预约时间'),
  ...needsCount('employeeNum', '请设置正确的服务所需人数', '服务所需人数只能在0-1000000000之间'),
  ['buyDescriptionDTOList', '请输入商品购买须知'],
]
