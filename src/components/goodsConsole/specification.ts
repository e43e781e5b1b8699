import type { ProdProp, ProdPropValue } from '@/api/storeGoods'
import type { Amount } from '@/api/values'
import type { FormRule } from '@/components/form/formCheck'

export const isRightValue = (text: string) => !!text.trim() && text.length <= 100

export type CheckedSpecification = Pick<ProdProp, 'propName' | 'sort' | 'prodPropValueList'>

/** What a specification in the catalogue needs before it is saved. */
export const specificationRules: readonly FormRule<CheckedSpecification>[] = [
  ['propName', '规格名称不能为空'],
  ['sort', '规格排序不能为空'],
  ['sort', '规格排序必须为整数', (sort: Amount) => /^(0|[1-9]\d*)$/.test(String(sort))],
  ['prodPropValueList', '请至少添加一条规格值'],
  ['prodPropValueList', '请填写正确的规格值且长度不能超过100', (values: ProdPropValue[]) => values.every(({ propValue }) => isRightValue(propValue))],
]
