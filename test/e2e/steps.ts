/** What several roads do on their way. */
import type { Locator, Page } from 'playwright-core'
import type { Phone } from './road'

/** The page that the person sees; covered ones are still there. */
export const top = (page: Page) => page.locator('.page-layer.is-top')

/** Asks the platform itself, as the signed-in user. */
export const ask = <Reply>({ page }: Phone, path: string, body?: object) =>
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

/** Taps what asks for files, and picks them: a picture, if none are named. */
export async function giveFile({ page, quiet }: Phone, place: Locator, ...files: string[]) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), place.tap()])
  await chooser.setFiles((files.length ? files : ['logo.png']).map((file) => `public/static/${file}`))
  await quiet()
}

/** The same where the app asks first whether they come from the album or the camera. */
export async function giveFromAlbum(phone: Phone, place: Locator, ...files: string[]) {
  await place.tap()
  await giveFile(phone, phone.page.getByRole('dialog').getByText('相册', { exact: true }), ...files)
}

/** "保存" of the open sheet. */
export async function saveSheet(page: Page) {
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('button', { name: '保存', exact: true }).tap()
  await sheet.waitFor({ state: 'hidden' })
}

/** In the table of a seller's goods: a new specification with its values, all of them chosen. */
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

/** The same stock and price for every unit of the table. */
export async function fillUnits(seller: Phone, fields: Record<string, string>) {
  await seller.tap('批量操作')
  await seller.tap('全选')
  await top(seller.page).getByText('修改', { exact: true }).first().tap()
  for (const [placeholder, text] of Object.entries(fields)) await seller.type(placeholder, text)
  await saveSheet(seller.page)
  await seller.tap('保存')
}
