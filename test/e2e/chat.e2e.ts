import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { openContext } from './browser'
import { scenario, type Phone } from './scenario'

const shopChat = '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=2&name=林夏的生活馆'
const customerChat = '/pagesA/myStore/chat?msgType=1&senderType=2&receiver=2&receiverType=1&name=陈默'

const shownMessages = (page: Page) =>
  page.locator('.page-layer.is-top .chat-row').evaluateAll((rows) => rows.map((row) => row.textContent!.trim()))

async function sendMessage(page: Page, text: string) {
  await page.getByLabel('请输入内容').fill(text)
  await page.getByText('发送', { exact: true }).tap()
  await page.waitForFunction(() => document.querySelector('textarea')?.value === '')
}

/** Collects the message connections of a page, so that a test can cut or kill them. A killed one silently loses what is sent. */
const trackConnections = (page: Page) =>
  page.addInitScript(() => {
    const NativeWebSocket = WebSocket
    const connections: WebSocket[] = []
    const dying = new Set<WebSocket>()
    Object.assign(window, {
      WebSocket: class extends NativeWebSocket {
        constructor(...args: ConstructorParameters<typeof WebSocket>) {
          super(...args)
          connections.push(this)
        }
        override send(data: string) {
          if (!dying.has(this)) super.send(data)
        }
      },
      killLine: () => dying.add(connections.at(-1)!),
      cutLine: () => connections.at(-1)?.close(),
    })
  })
const closeConnection = (page: Page) => page.evaluate(() => (window as unknown as { cutLine(): void }).cutLine())
const killConnection = (page: Page) => page.evaluate(() => void (window as unknown as { killLine(): void }).killLine())

async function openBoth(phone: Phone, chat = customerChat) {
  const context = await openContext(phone.page.context().browser()!, new URL(phone.page.url()).origin, { as: 'seller' })
  const shop = await context.newPage()
  await trackConnections(shop)
  await shop.goto(chat)
  await shop.waitForTimeout(2500) // Waits until the connection has switched to the store.
  return { shop, close: () => context.close() }
}

scenario('a buyer and a shop chat with each other', async (phone) => {
  const buyer = phone.page
  await phone.open(shopChat)
  await phone.waitUntilIdle()
  const { shop, close } = await openBoth(phone)
  await sendMessage(buyer, '篮球有七号的吗？')
  await shop.getByText('篮球有七号的吗？', { exact: true }).waitFor()
  await sendMessage(shop, '有的，现货')
  await buyer.getByText('有的，现货', { exact: true }).waitFor()

  await shop.goto('/pagesA/myStore/messageList')
  await shop.getByText('消息（0）').waitFor()
  await shop.waitForTimeout(2500)
  await sendMessage(buyer, '那我下单了')
  await shop.getByText('消息（1）').waitFor()
  await shop.getByText('那我下单了').tap()
  await shop.locator('.chat-row').getByText('那我下单了').waitFor()
  await close()
})

scenario('a short tap on the record button sends nothing', async (phone) => {
  await phone.open(shopChat)
  await phone.page.getByLabel('语音', { exact: true }).tap()
  await phone.page.getByText('按住 说话').tap()
  await phone.page.getByText('请按住说话', { exact: true }).waitFor()
})

scenario('messages sent over a dying connection arrive once', async (phone) => {
  const buyer = phone.page
  const chat = '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=5&name=林夏的小厨房'
  await trackConnections(buyer)
  await phone.open(chat)
  await sendMessage(buyer, '今天营业吗？')
  await phone.open('/pagesA/message/index')
  const { shop, close } = await openBoth(
    phone,
    '/pagesA/takeoutSeller/message/chatPage?msgType=1&senderType=5&receiver=2&receiverType=1&name=陈默',
  )

  await phone.tap('林夏的小厨房')
  await killConnection(buyer)
  await sendMessage(buyer, '说完就返回')
  await buyer.goBack()
  await closeConnection(buyer)
  await shop.getByText('说完就返回', { exact: true }).waitFor()

  await phone.tap('林夏的小厨房')
  await killConnection(buyer)
  await sendMessage(buyer, '说完就重启')
  await buyer.goto('/pages/index/index')
  await shop.getByText('说完就重启', { exact: true }).waitFor()

  await phone.open(chat)
  await buyer.waitForTimeout(3000)
  for (const page of [buyer, shop]) assert.deepEqual(await shownMessages(page), ['今天营业吗？', '说完就返回', '说完就重启'])
  await close()
})

scenario('1,000 messages arrive once and in order', async (phone) => {
  const buyer = phone.page
  await trackConnections(buyer)
  await phone.open('/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=1&name=林夏')
  await phone.waitUntilIdle()
  const context = await openContext(buyer.context().browser()!, new URL(buyer.url()).origin, { as: 'seller' })
  const other = await context.newPage()
  await trackConnections(other)
  await other.goto('/pagesA/message/chatPage?msgType=1&senderType=1&receiver=2&receiverType=1&name=陈默')
  await other.locator('textarea').waitFor()

  /** Types as fast as the page accepts it, and repeats failed sends. */
  const sendMany = (page: Page, name: string) =>
    page.evaluate(async (from) => {
      const field = document.querySelector('textarea')!
      const button = () => [...document.querySelectorAll('button')].find((element) => element.textContent?.trim() === '发送')
      const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
      for (let number = 1; number <= 500; number += 1) {
        field.value = `${from}${number}`
        field.dispatchEvent(new Event('input'))
        while (field.value) {
          await pause(4)
          button()?.click()
          await pause(field.value ? 12 : 0)
        }
      }
    }, name)

  const closeConnections = async () => {
    for (let cut = 0; cut < 20; cut += 1) {
      await buyer.waitForTimeout(1700)
      await closeConnection(cut % 2 ? buyer : other)
    }
  }
  await Promise.all([sendMany(buyer, '甲'), sendMany(other, '乙'), closeConnections()])
  await buyer.waitForTimeout(3500)

  const expected = (name: string) => Array.from({ length: 500 }, (_, index) => `${name}${index + 1}`)
  for (const page of [buyer, other]) {
    const texts = await shownMessages(page)
    for (const name of ['甲', '乙'])
      assert.deepEqual(
        texts.filter((text) => text.startsWith(name)),
        expected(name),
      )
  }
  await context.close()

  await buyer.reload()
  await phone.waitUntilIdle()
  const moves = await buyer.evaluate(async () => {
    const area = document.querySelector('.chat-messages')!
    const rows = area.getElementsByClassName('chat-row')
    const frame = () => new Promise(requestAnimationFrame)
    const found: number[] = []
    for (let page = 0; page < 5; page += 1) {
      const [first, count] = [rows[0]!, rows.length]
      area.scrollTop = 10
      await frame()
      const place = first.getBoundingClientRect().top
      while (rows.length === count) await frame()
      await frame()
      found.push(Math.abs(first.getBoundingClientRect().top - place))
    }
    return found
  })
  assert.ok(Math.max(...moves) < 1, `what is being read moves by ${moves} px when older messages come`)
})
