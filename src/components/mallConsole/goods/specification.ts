import type { ProdProp, ProdPropValue } from '@/api/storeGoods'
import type { Amount, Paging } from '@/api/values'
import type { FormRule } from '@/components/form/formCheck'
import type { GoodsSide } from '@/components/goodsEditor/editorSides'
import type { ApiResponse, ApiRows, Id } from '@/core/request'

/** What differs between the consoles that have a catalogue of specifications. */
export interface SpecificationSide {
  editor: Pick<GoodsSide, 'pathPrefix' | 'getSpecification' | 'updateSpecification'> & {
    listSpecifications: (paging: Paging) => Promise<ApiRows<ProdProp>>
  }
  deleteSpecifications: (ids: readonly Id[]) => Promise<ApiResponse>
  deleteSpecificationValue: (valueId: Id) => Promise<ApiResponse>
  /** Set if the server returns the catalogue page by page. */
  pageSize?: number
  /** The pages don't show the sort order, and new values are typed directly into the form. */
  isPlain?: boolean
}

export const isValidValue = (text: string) => !!text.trim() && text.length <= 100

export type CheckedSpecification = Pick<ProdProp, 'propName' | 'sort' | 'prodPropValueList'>

/** The checks before a specification of the catalogue is saved. */
export const specificationRules = ({ isPlain }: Pick<SpecificationSide, 'isPlain'>): readonly FormRule<CheckedSpecification>[] => [
  ['propName', '规格名称不能为空'],
  ...(isPlain ? [] : ([['sort', '规格排序不能为空']] as const)),
  ['sort', '规格排序必须为整数', (sort: Amount) => /^(0|[1-9]\d*)$/.test(String(sort))],
  ['prodPropValueList', '请至少添加一条规格值'],
  [
    'prodPropValueList',
    '请填写正确的规格值且长度不能超过100',
    (values: ProdPropValue[]) => values.every(({ propValue }) => isValidValue(propValue)),
  ],
]
