import {
  addLifeStoreProdProp,
  getLifeStoreProduct,
  listLifeStoreProdProps,
  type LifeStoreProduct,
  type LifeStoreSku,
} from '@/api/lifeStoreGoods'
import type { GoodsDraft } from '@/components/localConsole/editor/goodsDraft'
import { needLifeStore } from '@/components/ownShops/ownStore'
import { succeeds, needData, needList, type Id } from '@/core/request'
import { globalStore } from '@/core/store'

const findProperty = async () => (await needList(listLifeStoreProdProps())).find(({ prodPropValueList }) => prodPropValueList?.length)

/** A service has a single SKU, built from the shop's first property. Creates a property if the shop has none. */
async function makeDefaultSku(shopId: Id): Promise<LifeStoreSku> {
  let property = await findProperty()
  if (!property) {
    const prodPropValueList = [{ propValue: '默认', pic: '', sort: '' }]
    const isAdded = await succeeds(addLifeStoreProdProp({ propName: '默认', shopId, isColor: 0, remarkName: '', prodPropValueList }))
    property = isAdded ? await findProperty() : undefined
  }
  if (!property) throw new Error('The shop has no property to create a SKU from')
  const { propId, prodPropValueList } = property
  return {
    skuId: '',
    prodId: '',
    properties: `${propId}:${prodPropValueList[0]!.valueId};`,
    oriPrice: null,
    price: null,
    stocks: null,
    actualStocks: null,
    partyCode: '',
    pic: '',
    skuName: '默认',
    prodName: '',
    weight: 1,
    volume: 1,
    earlyWarningNum: 1,
  }
}

const blankService = (shopId: Id, sku: LifeStoreSku): LifeStoreProduct => ({
  // The server misspells this field.
  pordId: null,
  shopId,
  prodName: '',
  pic: '',
  imgs: '',
  categoryId: '',
  shopCategoryIds: '',
  brief: '',
  content: '',
  oriPrice: null,
  price: null,
  duration: null,
  isEmergency: null,
  serviceType: null,
  totalStocks: null,
  status: 3,
  useRules: null,
  reservationRules: '',
  suitableStore: null,
  refundPolicy: '',
  onlineReservation: null,
  availableUseTime: '',
  validDay: null,
  storeAppointmentId: '',
  buyDescriptionDTOList: [],
  qmProdDetailsDescriptionList: [],
  prodGuarantee: '',
  skuList: [sku],
  employeeNum: 1,
})

/** The service being edited, shared by the editor and the pages for its parts. */
export const serviceDraft: GoodsDraft<LifeStoreProduct> = {
  get goods() {
    return (globalStore.lifeServicesSeller.lifeServicesSellerProdInfo || null) as LifeStoreProduct | null
  },
  set goods(service) {
    globalStore.lifeServicesSeller.setLifeServicesSellerProdInfo(service)
  },
  editors: ['/pagesA/lifeServicesSeller/editProd'],
  async load({ query }) {
    const service = query.prodId ? await needData(getLifeStoreProduct(query.prodId)) : undefined
    if (service?.skuList?.length) return service
    const { id } = await needLifeStore()
    const sku = await makeDefaultSku(id)
    return service ? { ...service, skuList: [sku] } : blankService(id, sku)
  },
}

/** Stores what a page for one part has changed, for the editor to pick up. */
export const changeService = (changes: Partial<LifeStoreProduct>) => Object.assign(serviceDraft.goods!, changes)
