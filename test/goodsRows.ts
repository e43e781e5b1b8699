import { expect } from 'vitest'
import type { Screen } from './page'

/** Fills the first row of a table about new goods, on its own page. An empty table is refused. */
export async function writeFirstRow(screen: Screen, part: string, title: string) {
  await screen.tap(part)
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe(`请新增${part}`)
  await screen.tap('新增')
  await screen.type('请输入标题', title)
  await screen.tap('保存')
  await screen.see(title)
}
