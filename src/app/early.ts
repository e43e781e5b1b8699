/**
 * Runs in the web page itself while the app's script is still loading: requests the goods of the home tab or, when another page
 * opens first, fetches the table of pages. `scripts/earlyScript.ts` inlines it into the built page.
 */
import { productListRequest } from '@/api/productListRequest'
import { toHttpRequest } from '@/core/requestOptions'
import { sendEarly } from '@/core/earlyRequest'
import { roles } from '@/core/roles'
import { downloadFile } from '@/kit/http'
import { fetchFirstPictures, firstPage, startsAtHome } from '@/pages/index/parts/firstGoods'

function requestGoods() {
  const request = toHttpRequest(productListRequest(...firstPage), { role: 'user', token: roles.user.getToken() })
  // The app repeats a request that failed.
  sendEarly<Parameters<typeof fetchFirstPictures>[0]>(request)
    .then(({ body }) => fetchFirstPictures(body))
    .catch(() => {})
}

function fetchPageTable() {
  const { pageTable } = document.currentScript?.dataset ?? {}
  // Not as a module (see `scripts/prefetchImports.ts`), and not by a preload link: browsers abandon some of those half-way.
  if (pageTable) downloadFile({ url: pageTable }).catch(() => {})
}

if (startsAtHome()) requestGoods()
else fetchPageTable()
