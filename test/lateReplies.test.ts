import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { smsCodes } from '~platform/domains/people/records'
import type { Account } from './accounts'
import { makePicture } from './device'
import { openPage, type Screen } from './page'

async function sendPapers(screen: Screen) {
  await screen.tap('上传房地产经纪人资格证')
  await screen.pick(makePicture('资格证'))
  await screen.tap('确认')
}

const points = { type: 'sendPoint', phoneNumber: '13800000002', params: '{"id":"100001","num":"60"}' }
const typeCode = (screen: Screen) => screen.type('验证码', screen.platform.db(smsCodes).get('13800000002')!.code)

test.each<[Account, string, Record<string, string>, string, (screen: Screen) => Promise<unknown>]>([
  ['new', '/pagesA/house/mine/entryCertify/person', {}, '/house/user/intermediaryAuthentication', sendPapers],
  ['buyer', '/pages/login/fillCode', points, '/user/point/send', typeCode],
  ['seller', '/pagesA/lifeServicesSeller/index', {}, '/city-store/message/userReadMessage', (screen) => screen.tap('发消息')],
])('for the account "%s", a late reply for the closed page %s does not change the next page', async (as, url, query, request, send) => {
  const screen = await openPage('/pagesA/mine/integralSend', { as })
  nav.push(url, query)
  await screen.settle()
  const release = screen.hold(request)
  await send(screen)
  await screen.back()
  nav.push('/pagesA/mine/editorAddress')
  await screen.type('收件人', '陈默')
  await release()
  expect([screen.route().path, nav.pages().length]).toEqual(['/pagesA/mine/editorAddress', 2])
})
