import type { LifeStoreProduct } from '@/api/lifeStoreGoods'
import type { FormRule } from '@/components/form/formCheck'

type Rule = FormRule<LifeStoreProduct>

const MAX_COUNT = 1_000_000_000

const isPositive = (value: unknown) => Number(value) > 0 && Number(value) < Infinity
const isPositiveWhole = (value: unknown) => /^\d+$/.test(String(value).trim()) && Number(value) > 0
const isWithinLimit = (value: unknown) => Number(value) <= MAX_COUNT

/** The server sends 0 for fields that were not filled in. */
const required = (field: string, message: string): Rule[] => [
  [field, message],
  [field, message, (value) => value !== 0],
]
const requiredCount = (field: string, missing: string, tooMany: string): Rule[] => [
  [field, missing],
  [field, missing, isPositiveWhole],
  [field, tooMany, isWithinLimit],
]

/** What a service needs before it can be submitted for review. */
export const serviceRules: readonly Rule[] = [
  ['prodName', '商品名称不能为空'],
  ['imgs', '请至少上传一张商品主图'],
  ...required('categoryId', '请选择商品分类'),
  ...required('shopCategoryIds', '请选择商品店内分类'),
  ...required('serviceType', '请选择商品服务类型'),
  ['brief', '请上传商品详情图'],
  ['qmProdDetailsDescriptionList', '请输入商品详情说明'],
  ['price', '请输入商品价格'],
  ['price', '请输入商品价格', isPositive],
  ...requiredCount('totalStocks', '请输入正确的商品库存', '商品库存数量只能在0-1000000000之间'),
  ...required('validDay', '请输入商品使用有效期'),
  ...required('storeAppointmentId', '请设置商品预约时间'),
  ...requiredCount('employeeNum', '请设置正确的服务所需人数', '服务所需人数只能在0-1000000000之间'),
  ['buyDescriptionDTOList', '请输入商品购买须知'],
]
