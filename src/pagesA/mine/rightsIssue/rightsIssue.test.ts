import { expect, test, vi } from 'vitest'
import { appSettings } from '@/core/settings'
import { openPage } from '~test/page'

test('copies the link to the external app', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const screen = await openPage('/pagesA/mine/rightsIssue/rightsIssue')
  await screen.tap('复制链接')
  expect(writeText.mock.calls).toEqual([[appSettings.rightsIssueLinkUrl]])
  vi.restoreAllMocks()
})
