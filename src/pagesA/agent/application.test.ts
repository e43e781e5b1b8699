import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { openPage, type Screen } from '~test/page'

const FORM = '/pagesA/agent/agentApply'
const RESULT = '/pagesA/agent/agentApplyResult'

async function fillIn(screen: Screen, name = '王小明') {
  await screen.type('请输入本人姓名', name)
  await screen.type('请输入证件号', '330106199001011234')
  await screen.type('请输入电话号码', '13912345678')
}

test('requires the notice to be accepted, and lists missing fields in the order of the form', async () => {
  const screen = await openPage('/pagesA/agent/agentIntroduce', { as: 'new' })
  await screen.tap('立即开户')
  expect(screen.toasts()).toEqual(['请阅读并同意《Orvane产品代理用户提示》'])
  await screen.tap('我已阅读并同意')
  await screen.tap('立即开户')
  expect(screen.route()).toEqual({ path: '/pages/agreement/mustReadIndex', query: { title: '产品代理用户提示', url: 'productAgency' } })

  await nav.push(FORM)
  await screen.settle()
  await screen.tap('确认无误并提交')
  expect(screen.toasts().at(-1)).toBe('请填写以下必填项：姓名、证件号码、电话号码')
  expect(screen.sent.to('/dealer/apply')).toEqual([])
})

test('does not submit twice when loading the status fails, and goes back from the result to the agency tab', async () => {
  vi.useFakeTimers()
  const screen = await openPage(FORM, { as: 'new' })
  await fillIn(screen)
  await screen.tap('身份证')
  await screen.tap('港澳居民通行证')
  screen.fail('/dealer/getDealer', { once: true })
  await screen.tap('确认无误并提交')
  expect(screen.route().path).toBe(FORM)
  await screen.tap('确认无误并提交')
  await screen.wait(2000)
  expect(screen.route().path).toBe(RESULT)
  expect(screen.sent.to('/dealer/apply').map(({ body }) => body)).toEqual([
    { area: '中国大陆', cardType: '港澳居民通行证', name: '王小明', card: '330106199001011234', phone: '13912345678' },
  ])
  expect(globalStore.agent.agentStatusData).toMatchObject({ status: 2, name: '王小明' })
  await screen.see(/申请认证审核中…[^]*姓名\s*王小明\s*证件类型\s*港澳居民通行证\s*证件号码\s*330106199001011234/)
  expect(screen.route().query).toEqual({ applyInfo: '{"status":2}' })
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/agent/index')
})

test('asks for photos of the document when name and number do not match, and submits them with the application', async () => {
  vi.useFakeTimers()
  const screen = await openPage(FORM, { as: 'new' })
  await fillIn(screen, '不符')
  await screen.tap('确认无误并提交')
  await screen.tap('立即上传')
  await screen.see('请上传你的身份证')
  expect(screen.text()).toContain('属于***符本人')
  for (const side of ['证件正面', '证件反面']) {
    screen.reply('/file/upload', { code: 200, data: { url: `/${side}.png` } })
    await screen.tap(side)
    await screen.pick(new File(['picture'], 'card.png', { type: 'image/png' }))
  }
  await screen.tap('提交')
  await screen.wait(2000)
  expect(screen.route().path).toBe(RESULT)
  expect(screen.sent.last('/dealer/apply')?.body.cardPictures).toBe('/证件正面.png,/证件反面.png')
})

test('the result page shows the current status, not the one in its URL, and a rejected applicant can apply again', async () => {
  const screen = await openPage(`${RESULT}?applyInfo={"status":2}`, {
    as: 'new',
    before: ({ reply }) => reply('/dealer/getDealer', { code: 200, data: { status: 0, name: '王小明' } }),
  })
  await screen.see('申请认证审核失败')
  await screen.tap('重新提交')
  expect(screen.route().path).toBe('/pagesA/agent/agentIntroduce')
})
