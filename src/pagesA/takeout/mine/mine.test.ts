import { expect, test } from 'vitest'
import { openPage } from '~test/page'

test("shows the user's name, opens their addresses, and goes back to the home page of takeout", async () => {
  const screen = await openPage('/pagesA/takeout/mine/index')
  await screen.see('陈默')
  await screen.tap('地址管理')
  expect(screen.route().path).toBe('/pagesA/mine/receivAddress')
  await screen.back()
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/takeout/index')
})
