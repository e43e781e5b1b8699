import type { ProdProp, ProdPropValue } from '@/api/storeGoods'
import type { Amount, Paging } from '@/api/values'
import type { FormRule } from '@/components/form/formCheck'
import type { GoodsSide } from '@/components/goodsEditor/editorSides'
import type { ApiResponse, ApiRows, Id } from '@/core/request'

/** Whose catalogue of goods properties it is. */
export interface SpecificationSide {
  editor: Pick<GoodsSide, 'folder' | 'getSpecification' | 'updateSpecification'> & {
    listSpecifications: (paging: Paging) => Promise<ApiRows<ProdProp>>
  }
  deleteSpecifications: (ids: readonly Id[]) => Promise<ApiResponse>
  deleteSpecificationValue: (valueId: Id) => Promise<ApiResponse>
  /** Where the catalogue does not come in one piece. */
  pageSize?: number
  /** The pages leave the order as it is, and new values are typed beside the others. */
  isPlain?: boolean
}

export const isRightValue = (text: string) => !!text.trim() && text.length <= 100

export type CheckedSpecification = Pick<ProdProp, 'propName' | 'sort' | 'prodPropValueList'>

/** What a specification in the catalogue needs before it is saved. */
export const specificationRules = ({ isPlain }: Pick<SpecificationSide, 'isPlain'>): readonly FormRule<CheckedSpecification>[] => [
  ['propName', '规格名称不能为空'],
  ...(isPlain ? [] : ([['sort', '规格排序不能为空']] as const)),
  ['sort', '规格排序必须为整数', (sort: Amount) => /^(0|[1-9]\d*)$/.test(String(sort))],
  ['prodPropValueList', '请至少添加一条规格值'],
  [
    'prodPropValueList',
    '请填写正确的规格值且长度不能超过100',
    (values: ProdPropValue[]) => values.every(({ propValue }) => isRightValue(propValue)),
  ],
]
