import { expect, test, vi } from 'vitest'
import { openPage } from '~test/page'

test('opens the application form only after five seconds of reading', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'Date'] })
  const screen = await openPage('/pages/agreement/mustReadIndex?title=产品代理用户提示&url=productAgency')
  await screen.see('申请条件')
  vi.advanceTimersByTime(3000)
  await screen.see('还需阅读 2 秒')
  await expect(screen.tap('还需阅读 2 秒')).rejects.toThrow('disabled')
  vi.advanceTimersByTime(2000)
  await screen.tap('同意协议')
  expect(screen.route().path).toBe('/pagesA/agent/agentApply')
})
