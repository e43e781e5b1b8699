import { getRegionAgentInfo } from '@/api/regionIncome'
import type { Entry } from '@/components/page/EntryCard.vue'
import { openErrands } from '@/components/page/userTab/openErrands'
import { openMyMallStore } from '@/components/page/userTab/openMyMallStore'
import { dataOf } from '@/core/request'
import { getToken } from '@/core/tokens'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { enterLifeServicesSellerConsole, enterTakeoutSellerConsole, openWarehouseStore } from './storeConsoles'

const icon = (name: string) => `/static/icon/${name}.png`
const push = (path: string, query?: Record<string, string | number>) => () => nav.push(path, query)

/** For entries that send a request first. A guest opens `page` instead, which leads to the login. */
const ifSignedIn = (open: () => unknown, page: string) => () => (getToken() ? open() : nav.push(page))

async function openRegionIncome() {
  const isStillHere = nav.rememberPage()
  const agent = await dataOf(getRegionAgentInfo())
  if (!isStillHere()) return
  if (agent) nav.push('/pagesA/areaIncome/index')
  else if (agent !== undefined) toast('暂未获得区域代理资格')
}

/** The order list's tabs, with the field that counts their orders. */
export const orderStates = [
  { label: '待付款', picture: icon('indent'), field: 'noPay', curOrderStatus: 6, orderStatusIndex: 1 },
  { label: '待发货', picture: icon('indent_2'), field: 'pendingShipment', curOrderStatus: 1, orderStatusIndex: 2 },
  { label: '待收货', picture: icon('indent_3'), field: 'pendingProd', curOrderStatus: 2, orderStatusIndex: 3 },
  { label: '待评价', picture: icon('indent_4'), field: 'noEvaluate', curOrderStatus: 8, orderStatusIndex: 5 },
  { label: '售后', picture: icon('indent_5'), field: 'serveNum', curOrderStatus: 5, orderStatusIndex: 4 },
] as const

export const storeEntries: Entry[] = [
  { label: '我的店铺', picture: icon('newManage_01'), to: ifSignedIn(openMyMallStore, '/pagesA/myStore/index') },
  { label: '自云仓店铺', picture: icon('newManage_02'), to: ifSignedIn(openWarehouseStore, '/pagesA/warehouse/application') },
  { label: '外卖店铺', picture: icon('newManage_03'), to: ifSignedIn(enterTakeoutSellerConsole, '/pagesA/takeoutSeller/index') },
  { label: '同城店铺', picture: icon('newManage_04'), to: ifSignedIn(enterLifeServicesSellerConsole, '/pagesA/lifeServicesSeller/index') },
  { label: '入驻流程', picture: icon('newManage_05'), to: push('/pagesA/mine/onBoardingProcess') },
]

export const toolEntries: Entry[] = [
  { label: '钱包', picture: icon('newMine_14'), to: push('/pagesA/expenditure/index') },
  { label: '购物车', picture: icon('newMine_01'), to: push('/pages/shoppingCart/unTarbarIndex') },
  { label: '产品代理', picture: icon('newMine_02'), to: () => nav.switchTab('/pagesA/agent/index') },
  { label: '自云仓', picture: icon('newMine_03'), to: () => nav.switchTab('/pagesA/warehouse/index') },
  { label: '我的作品', picture: icon('newMine_04'), to: push('/pagesA/mine/myInformation') },
  { label: '外卖', picture: icon('newMine_05'), to: push('/pagesA/takeout/index') },
  { label: '签到', picture: icon('newMine_06'), to: push('/pagesA/mine/daliyAttendance') },
  { label: '官方客服', picture: icon('newMine_07'), to: push('/pagesA/mine/customerService') },
  { label: '资料展示', picture: icon('newMine_08'), to: push('/pagesA/mine/dataDisclosure') },
  { label: '资讯', picture: icon('newMine_09'), to: push('/pagesA/dynamics/information') },
  { label: '橱窗', picture: icon('newMine_10'), to: push('/pagesA/mine/myInformation', { showParams: 2 }) },
  { label: '动态', picture: icon('newMine_11'), to: push('/pagesA/dynamics/index') },
  { label: '收益', picture: icon('newMine_12'), to: push('/pagesA/mine/shopwindow/windowRevenue') },
  { label: '优惠券', picture: icon('newMine_13'), to: push('/pagesA/mine/coupons') },
  { label: '跑腿', picture: icon('newMine_15'), to: openErrands },
  { label: '区域收益', picture: icon('newMine_16'), to: ifSignedIn(openRegionIncome, '/pagesA/areaIncome/index') },
]
