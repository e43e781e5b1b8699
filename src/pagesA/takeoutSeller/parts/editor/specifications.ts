import * as api from '@/api/takeoutSellerGoods'
import type { SpecificationSide } from '@/components/mallConsole/goods/specification'

/** The properties that the shop's goods can have, such as a size. */
export const specificationSide: SpecificationSide = {
  editor: {
    pathPrefix: '/pagesA/takeoutSeller/myStore/',
    listSpecifications: api.listTakeoutSellerProdProps,
    getSpecification: api.getTakeoutSellerProdProp,
    updateSpecification: api.updateTakeoutSellerProdProp,
  },
  deleteSpecifications: api.deleteTakeoutSellerProdProps,
  deleteSpecificationValue: api.deleteTakeoutSellerProdPropValue,
  pageSize: 16,
  isPlain: true,
}
