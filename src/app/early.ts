/**
 * Runs in the web page itself, while the app's file is still on its way: the home tab's goods are asked for, or the way
 * to the other pages is fetched. `scripts/earlyScript.ts` writes it into the built page.
 */
import { productListCall } from '@/api/productList'
import { toHttpRequest } from '@/core/call'
import { sendEarly } from '@/core/earlyRequest'
import { roles } from '@/core/roles'
import { downloadFile } from '@/kit/http'
import { fetchFirstPictures, firstPage, opensHome } from '@/pages/index/parts/firstGoods'

function askForGoods() {
  const request = toHttpRequest(productListCall(...firstPage), { role: 'user', token: roles.user.getToken() })
  // The app asks again for what has failed.
  sendEarly<Parameters<typeof fetchFirstPictures>[0]>(request)
    .then(({ body }) => fetchFirstPictures(body))
    .catch(() => {})
}

function fetchPageTable() {
  const { pageTable } = document.currentScript?.dataset ?? {}
  // Neither as a module (see `scripts/wholeImports.ts`) nor by a preload link: browsers drop some of those half-way.
  if (pageTable) downloadFile({ url: pageTable }).catch(() => {})
}

if (opensHome()) askForGoods()
else fetchPageTable()
