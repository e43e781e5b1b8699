/** Steps that several scenarios share. */
import type { Locator, Page } from 'playwright-core'
import type { Phone } from './scenario'

/** The page that the user sees. Covered pages are still in the document. */
export const top = (page: Page) => page.locator('.page-layer.is-top')

/** Sends a request to the platform as the signed-in user. */
export const sendRequest = <Reply>({ page }: Phone, path: string, body?: object) =>
  page.evaluate(
    async ([address, text]) => {
      const token = JSON.parse(localStorage.getItem('userToken')!)
      const reply = await fetch(`/api${address}`, {
        method: text ? 'POST' : 'GET',
        headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
        body: text,
      })
      return reply.json()
    },
    [path, body && JSON.stringify(body)] as const,
  ) as Promise<Reply>

/** Taps an element that opens a file picker, and picks these files, or a picture by default. */
export async function pickFile({ page, waitUntilIdle }: Phone, place: Locator, ...files: string[]) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), place.tap()])
  await chooser.setFiles((files.length ? files : ['logo.png']).map((file) => `public/static/${file}`))
  await waitUntilIdle()
}

/** The same if the app asks first whether to use the album or the camera. */
export async function pickFromAlbum(phone: Phone, place: Locator, ...files: string[]) {
  await place.tap()
  await pickFile(phone, phone.page.getByRole('dialog').getByText('相册', { exact: true }), ...files)
}

/** Taps "保存" in the open sheet, and waits until it has closed. */
export async function saveSheet(page: Page) {
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('button', { name: '保存', exact: true }).tap()
  await sheet.waitFor({ state: 'hidden' })
}

/** Adds a specification and its values to the table of a seller's goods, and selects them all. */
export async function addSpecification(seller: Phone, specification: string, values: readonly string[]) {
  const { page } = seller
  await top(page).getByRole('button', { name: '添加规格', exact: true }).tap()
  await seller.type('请输入规格名称', specification)
  await saveSheet(page)
  await top(page).getByRole('checkbox', { name: specification }).tap()
  for (const value of values) {
    await top(page)
      .locator('header', { hasText: `${specification}:` })
      .getByText('添加规格值')
      .tap()
    await page.getByRole('dialog').getByLabel('规格值').fill(value)
    await saveSheet(page)
    await top(page).getByRole('checkbox', { name: value }).tap()
  }
}

/** Sets the same stock and price for every SKU in the table. */
export async function fillSkus(seller: Phone, fields: Record<string, string>) {
  await seller.tap('批量操作')
  await seller.tap('全选')
  await top(seller.page).getByText('修改', { exact: true }).first().tap()
  for (const [placeholder, text] of Object.entries(fields)) await seller.type(placeholder, text)
  await saveSheet(seller.page)
  await seller.tap('保存')
}
