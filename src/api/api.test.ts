import { beforeEach, expect, test, vi } from 'vitest'
import { appSettings } from '@/core/settings'
import { saveStoreToken, saveTakeoutSellerToken, saveToken, saveWarehouseStoreToken } from '@/core/tokens'
import * as articles from './articles'
import * as dealer from './dealer'
import * as goods from './goods'
import * as lifeServicesAccount from './lifeServicesAccount'
import * as lifeStores from './lifeStores'
import * as messages from './messages'
import * as orders from './orders'
import * as regionIncome from './regionIncome'
import * as search from './search'
import * as shops from './shops'
import * as storeGoods from './storeGoods'
import * as storeOrders from './storeOrders'
import * as takeoutSeller from './takeoutSeller'
import * as user from './user'
import * as warehouse from './warehouse'

const send = vi.fn(async (_url: string, _init: RequestInit) => Response.json({ code: 200 }))
vi.stubGlobal('fetch', send)

beforeEach(() => {
  send.mockClear()
  saveToken('user')
  saveStoreToken('store')
  saveWarehouseStoreToken('warehouse')
  saveTakeoutSellerToken('takeout')
})

const main = appSettings.baseUrl
const store = appSettings.storeBaseUrl
const lifeAdmin = appSettings.lifeAdminBaseUrl

type Row = [call: () => Promise<unknown>, method: string, url: string, body?: unknown, token?: string]

const rows: Row[] = [
  // Page number and page size in the path.
  [() => goods.listProducts({ keywords: '茶' }, 2, 10), 'POST', `${main}/product/list/2/10`, { keywords: '茶' }],
  [
    () => user.listBrowsingHistory({ startTime: '', endTime: '', prodName: '茶' }, 1, 10),
    'GET',
    `${main}/traces/browsing/list?pageNum=1&pageSize=10&startTime=&endTime=&prodName=${encodeURIComponent('茶')}`,
  ],
  // Paging in the query, the filter in the body.
  [() => orders.getOrderById(7), 'POST', `${main}/order/list?pageNum=1&pageSize=10`, { id: 7, orderStatus: '' }],
  [() => dealer.getDealerOrderById(7), 'GET', `${main}/dealer/order/listV2?pageNum=1&pageSize=10&id=7`],
  // Several ids in one request, without duplicates.
  [() => user.delBrowsingHistory([4, '5', '4']), 'DELETE', `${main}/traces/browsing/4,5`],
  [() => shops.unfollowShop('8'), 'DELETE', `${main}/business/favorite/del/8`],
  // The id goes into the path or the body, depending on the endpoint.
  [() => warehouse.delWarehouseServeOrder({ id: 3 }), 'DELETE', `${main}/warehouse/order/serveOrder/3`],
  [() => dealer.delDealerServeOrder({ id: 3 }), 'POST', `${main}/dealer/order/serveOrder/delete`, { id: 3 }],
  [() => shops.cancelSpecialFollowShop({ businessId: 3 }), 'POST', `${main}/business/favorite/special/del/3`],
  // An id from a share link stays one segment of the path.
  [() => goods.getProductDetail('1/../../user?x#'), 'GET', `${main}/product/1%2F..%2F..%2Fuser%3Fx%23`],
  [() => orders.delOrder('..'), 'POST', `${main}/order/del/-`],
  // Public content is requested without a token.
  [() => articles.getProtocolArticle('privacy'), 'GET', `${main}/article/protocol/protocolArticle/privacy`, undefined, ''],
  // Functions that are generated from one pattern.
  [
    () => regionIncome.listRegionWarehouseApplicationOrders({ id: 1 }, 1, 10),
    'POST',
    `${main}/qmRegion/warehouse/apply/order/list/1/10`,
    { id: 1 },
  ],
  [
    () => regionIncome.applyRegionSettlement({ settleDate: '2024-03-05' }),
    'POST',
    `${main}/qmRegion/notSettle/apply`,
    { settleDate: '2024-03-05' },
  ],
  [() => search.listOrderSearchHistory(), 'GET', `${main}/order/search/list`],
  [
    () => search.delInformationSearchHistory({ id: '', all: true }),
    'POST',
    `${main}/article/information/search/del/all`,
    { id: '', all: true },
  ],
  // Other hosts and other roles.
  [
    () => storeOrders.getStoreCommissionApplication({ id: 2 }),
    'GET',
    `${store}/store/order/payoffLog/commissionApply/info?id=2`,
    undefined,
    'store',
  ],
  // Mall stores and warehouse stores have the same endpoints, under different prefixes.
  [
    () => storeGoods.updateStoreProdStatus(5, { status: 0 }),
    'PUT',
    `${store}/store/goods/prod/updateStatus/5?status=0`,
    undefined,
    'store',
  ],
  [() => storeGoods.delWarehouseStoreProdProps([3, 4]), 'POST', `${store}/warehousestore/goods/prodProp/3,4`, undefined, 'warehouse'],
  [
    () => storeOrders.listWarehouseStoreServeOrders({ pageNum: 1, pageSize: 10, prodName: 'A&B' }),
    'GET',
    `${store}/warehousestore/order/serveOrder/list?pageSize=10&pageNum=1&startTime=&endTime=&prodName=A%26B&serveType=`,
    undefined,
    'warehouse',
  ],
  [() => takeoutSeller.listMyTakeoutStores({ userId: 2 }), 'GET', `${store}/wmstore/takeout/business/list?userId=2`],
  [() => takeoutSeller.getTakeoutSellerStore(2), 'GET', `${store}/wmstore/takeout/business/2`, undefined, 'takeout'],
  [() => lifeStores.listMyLifeStores({ userId: 2 }), 'GET', `${lifeAdmin}/city-store/business/list?userId=2`],
  [() => lifeStores.updateLifeStore({ id: 2 }), 'PUT', `${lifeAdmin}/city-store/business`, { id: 2 }],
  [() => lifeServicesAccount.listCityPendingComments(1, 10), 'POST', `${main}/city/product/comm/user/notComm/1/10`, {}],
  [() => messages.listUnreadMessageCounts(), 'POST', `${main}/message/unreceived`],
]

test.each(rows.map((row): [string, ...Row] => [`${row[1]} ${row[2]}`, ...row]))(
  'sends %s',
  async (_, call, method, url, body, token = 'user') => {
    await call()
    const [address, init] = send.mock.lastCall!
    expect([init.method, address]).toEqual([method, url])
    expect(init.body ? JSON.parse(String(init.body)) : undefined).toEqual(body)
    expect(new Headers(init.headers).get('Authorization')).toBe(token ? `Bearer ${token}` : null)
  },
)

test('returns the share QR code as bytes', async () => {
  send.mockResolvedValueOnce(new Response(new Uint8Array([137, 80])))
  expect(new Uint8Array(await user.getShareQrCode({ sort: 'user', id: 1 }))).toEqual(new Uint8Array([137, 80]))
})
