import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { setDevicePosition } from './device'
import { openPage } from './page'

/** Pages whose data can change on the pages above them, with the requests that load it. */
const lists: [page: string, ...asked: string[]][] = [
  ['agent/index', '/dealer/getDealer', '/dealer/basket/list'],
  ['agent/basket', '/dealer/basket/list'],
  ['agent/orderCheck', '/user/getAddress', '/dealer/basket/list'],
  ['house/mine/houseManagement/index', '/house/userReleaseRentList/1/10'],
  ['house/mine/business/intermediary/houseManagement/index', '/house/businessReleaseRentList/1/10'],
  ['lifeServices/car/index', '/city/basket/list'],
  ['lifeServices/order/index', '/city/order/list'],
  ['lifeServices/order/detail?orderId=1', '/city/order/get/1'],
  ['lifeServices/store/index?shopId=2', '/city/basket/list'],
  ['lifeServicesSeller/index', '/city-store/order/list'],
  ['lifeServicesSeller/shopManageList', '/city-store/prod/list'],
  ['lifeServicesSeller/staffManage', '/city-store/business/storeEmployeeList'],
  ['lifeServicesStaff/index', '/city-store/cityEmployee/employeeOsaList'],
  ['message/index', '/message/contact/list', '/message/unreceived'],
  ['mine/bankCardManage', '/user/bank/list'],
  ['mine/integral', '/user/point', '/user/point/info'],
  ['mine/myInformation', '/user/getInfo', '/user/getMoments', '/product/showcase/mine/1/8'],
  ['mine/receivAddress', '/user/getAddress'],
  ['myStore/index', '/store/store/business/homepage'],
  ['myStore/feeTemplateManage', '/store/store/transport/list'],
  ['myStore/orderList', '/store/order/order/list'],
  ['myStore/prod', '/store/goods/prod/list'],
  ['myStore/receivAddress', '/store/store/deliveryAddress/list'],
  ['myStore/speManagement', '/store/goods/prodProp/list'],
  ['takeout/address/index', '/user/getAddress'],
  ['takeout/car/index', '/takeout/basket/list'],
  ['takeout/order/index', '/takeout/order/list'],
  ['takeout/order/detail?orderId=1', '/takeout/order/get/1'],
  ['takeout/store/index?shopId=2', '/takeout/basket/list'],
  ['takeoutSeller/index', '/wmstore/takeout/order/pageHome', '/wmstore/takeout/order/pendingOrder', '/wmstore/takeout/order/list'],
  ['takeoutSeller/deliveryTemplate', '/wmstore/takeout/storeDelivery/list'],
  ['takeoutSeller/shopManageList', '/wmstore/takeout/prod/list'],
  ['warehouse/addressList', '/warehouse/pickup/list'],
  ['warehouse/applicationList', '/warehouse/getApply'],
  ['warehouse/myStore/index', '/warehousestore/order/order/appOrderStatistics'],
  ['warehouse/myStore/orderList', '/warehousestore/order/order/list'],
  ['warehouse/myStore/prod', '/warehousestore/goods/prod/list'],
]

test.each(lists)('returning to %s loads its data again', async (page, ...asked) => {
  setDevicePosition()
  const screen = await openPage(`/pagesA/${page}`, { as: 'seller' })
  nav.push('/pagesA/mine/customerService')
  await screen.settle()
  const { length } = screen.sent
  await screen.back()
  const reloaded = screen.sent.slice(length).map(({ path }) => path)
  expect(asked.filter((path) => !reloaded.includes(path))).toEqual([])
})
