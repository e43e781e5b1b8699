import { openErrands } from '@/components/page/userTab/openErrands'
import { clearSearchQuery, setSearchQuery } from '@/core/searchQuery'
import { appSettings } from '@/core/settings'
import { nav } from '@/kit/nav'

/** 1 and 5 open a page, 2 a tab, 3 the results of an empty search, 4 a mini-program. */
export type HomeMenuType = 1 | 2 | 3 | 4 | 5

export interface HomeMenuEntry {
  name: string
  img: string
  pageurl: string
  type: HomeMenuType
}

const entry = (name: string, icon: number, pageurl: string, type: HomeMenuType = 1): HomeMenuEntry => ({
  name,
  img: `/static/index/index-menu-icon${icon}.png`,
  pageurl,
  type,
})

/** The menu entries, one list per page. */
export const homeMenus: HomeMenuEntry[][] = [
  [
    entry('产品代理', 32, '/pagesA/agent/index', 2),
    entry('自云仓', 30, '/pagesA/warehouse/index', 2),
    entry('Morvik自营', 33, '/pagesA/orvaneSelfSupport/index', 3),
    entry('同城', 37, '/pagesA/lifeServices/index', 3),
    entry('报名', 36, '/pagesA/invitation/index'),
    entry('二手车', 26, '/pagesA/usedCar/index', 5),
    entry('二手房', 27, '/pagesA/house/index'),
    entry('资料展示', 31, '/pagesA/mine/dataDisclosure'),
    entry('资讯', 29, '/pagesA/dynamics/information'),
    entry('商品分类', 11, '/pages/classify/index'),
  ],
  [
    entry('外卖', 35, '/pagesA/takeout/index'),
    entry('Quessa速查', 16, '/pagesA/company/index'),
    entry('我的名片', 34, '/pagesA/mine/myCard'),
    entry('跑腿', 25, '', 4),
    entry('消息', 18, '/pagesA/message/index'),
    entry('动态', 28, '/pagesA/dynamics/index'),
    entry(appSettings.featuredShopName, 17, `/pages/shop/product?shopId=${appSettings.featuredShopId}`),
  ],
]

export function openHomeMenuEntry({ type, pageurl }: HomeMenuEntry) {
  if (type === 4) return void openErrands()
  if (type === 2) return nav.switchTab(pageurl)
  if (type === 3) {
    // An earlier search on another page must not filter these results.
    clearSearchQuery()
    setSearchQuery('orvaneSelfSupport', '')
  }
  nav.push(pageurl)
}
