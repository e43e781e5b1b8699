/** What can be searched in the two life-services consoles, and which pages show the results. */
import { listLifeStoreEmployees, listLifeStoreServiceCertifications, type LifeStoreEmployee } from '@/api/lifeStoreStaff'
import { dataOf } from '@/core/request'
import type { SearchQueryKey } from '@/core/searchQuery'

type Named = Pick<LifeStoreEmployee, 'userIndex'>

export interface SearchSide {
  key: SearchQueryKey
  /** The results page for each target. */
  results: Partial<Record<string, string>>
  /** For each target, a search for people who are suggested while typing. */
  people?: Partial<Record<string, (name: string) => Promise<Named[] | null | undefined>>>
}

const resultsOf = (area: string) => ({
  orderList: `/pagesA/${area}/searchPage/orderListSearchPage`,
  todayList: `/pagesA/${area}/searchPage/todayReservationDetailSearchPage`,
})
const page = { pageNum: 1, pageSize: 20 }

export const sellerSearch: SearchSide = {
  key: 'searchQueryLifeServicesSeller',
  results: {
    ...resultsOf('lifeServicesSeller'),
    staffManage: '/pagesA/lifeServicesSeller/searchPage/staffManageSearchPage',
    addManage: '/pagesA/lifeServicesSeller/searchPage/addStaffSearchPage',
  },
  people: {
    staffManage: (name) => dataOf<Named>(listLifeStoreEmployees({ ...page, name }), { quiet: true }),
    addManage: (name) =>
      dataOf<Named[]>(
        listLifeStoreServiceCertifications({ ...page, name }).then((reply) => ({ ...reply, data: reply.list })),
        { quiet: true },
      ),
  },
}

export const staffSearch: SearchSide = { key: 'searchQueryLifeServicesStaff', results: resultsOf('lifeServicesStaff') }
