import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { openContext } from './browser'
import { road, type Phone } from './road'

const shopChat = '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=2&name=林夏的生活馆'
const customerChat = '/pagesA/myStore/chat?msgType=1&senderType=2&receiver=2&receiverType=1&name=陈默'

const said = (page: Page) => page.locator('.page-layer.is-top .chat-row').evaluateAll((rows) => rows.map((row) => row.textContent!.trim()))

async function say(page: Page, text: string) {
  await page.getByLabel('请输入内容').fill(text)
  await page.getByText('发送', { exact: true }).tap()
  await page.waitForFunction(() => document.querySelector('textarea')?.value === '')
}

/** Keeps the message lines of a page, so that they can be cut, or die: what is sent then is lost without a sign. */
const keepLines = (page: Page) =>
  page.addInitScript(() => {
    const Plain = WebSocket
    const lines: WebSocket[] = []
    const dying = new Set<WebSocket>()
    Object.assign(window, {
      WebSocket: class extends Plain {
        constructor(...given: ConstructorParameters<typeof WebSocket>) {
          super(...given)
          lines.push(this)
        }
        override send(data: string) {
          if (!dying.has(this)) super.send(data)
        }
      },
      killLine: () => dying.add(lines.at(-1)!),
      cutLine: () => lines.at(-1)?.close(),
    })
  })
const cutLine = (page: Page) => page.evaluate(() => (window as unknown as { cutLine(): void }).cutLine())
const killLine = (page: Page) => page.evaluate(() => void (window as unknown as { killLine(): void }).killLine())

async function openBoth(phone: Phone, chat = customerChat) {
  const context = await openContext(phone.page.context().browser()!, new URL(phone.page.url()).origin, { as: 'seller' })
  const shop = await context.newPage()
  await keepLines(shop)
  await shop.goto(chat)
  await shop.waitForTimeout(2500) // The line changes over to the store.
  return { shop, close: () => context.close() }
}

road('a buyer and a shop talk to each other in two windows', async (phone) => {
  const buyer = phone.page
  await phone.open(shopChat)
  await phone.quiet()
  const { shop, close } = await openBoth(phone)
  await say(buyer, '篮球有七号的吗？')
  await shop.getByText('篮球有七号的吗？', { exact: true }).waitFor()
  await say(shop, '有的，现货')
  await buyer.getByText('有的，现货', { exact: true }).waitFor()

  await shop.goto('/pagesA/myStore/messageList')
  await shop.getByText('消息（0）').waitFor()
  await shop.waitForTimeout(2500)
  await say(buyer, '那我下单了')
  await shop.getByText('消息（1）').waitFor()
  await shop.getByText('那我下单了').tap()
  await shop.locator('.chat-row').getByText('那我下单了').waitFor()
  await close()
})

road('a tap on the button that records while it is held sends nothing', async (phone) => {
  await phone.open(shopChat)
  await phone.page.getByLabel('语音', { exact: true }).tap()
  await phone.page.getByText('按住 说话').tap()
  await phone.page.getByText('请按住说话', { exact: true }).waitFor()
})

road('what was sent into a dying line arrives once, after going back and after a restart', async (phone) => {
  const buyer = phone.page
  const chat = '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=5&name=林夏的小厨房'
  await keepLines(buyer)
  await phone.open(chat)
  await say(buyer, '今天营业吗？')
  await phone.open('/pagesA/message/index')
  const { shop, close } = await openBoth(
    phone,
    '/pagesA/takeoutSeller/message/chatPage?msgType=1&senderType=5&receiver=2&receiverType=1&name=陈默',
  )

  await phone.tap('林夏的小厨房')
  await killLine(buyer)
  await say(buyer, '说完就返回')
  await buyer.goBack()
  await cutLine(buyer)
  await shop.getByText('说完就返回', { exact: true }).waitFor()

  await phone.tap('林夏的小厨房')
  await killLine(buyer)
  await say(buyer, '说完就重启')
  await buyer.goto('/pages/index/index')
  await shop.getByText('说完就重启', { exact: true }).waitFor()

  await phone.open(chat)
  await buyer.waitForTimeout(3000)
  for (const page of [buyer, shop]) assert.deepEqual(await said(page), ['今天营业吗？', '说完就返回', '说完就重启'])
  await close()
})

road('1,000 messages between two people arrive once and in order, though the line is cut 20 times', async (phone) => {
  const buyer = phone.page
  await keepLines(buyer)
  await phone.open('/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=1&name=林夏')
  await phone.quiet()
  const context = await openContext(buyer.context().browser()!, new URL(buyer.url()).origin, { as: 'seller' })
  const other = await context.newPage()
  await keepLines(other)
  await other.goto('/pagesA/message/chatPage?msgType=1&senderType=1&receiver=2&receiverType=1&name=陈默')
  await other.locator('textarea').waitFor()

  /** Types as fast as the page takes it; a send that fails is tried again. */
  const sayMany = (page: Page, name: string) =>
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

  const cutLines = async () => {
    for (let cut = 0; cut < 20; cut += 1) {
      await buyer.waitForTimeout(1700)
      await cutLine(cut % 2 ? buyer : other)
    }
  }
  await Promise.all([sayMany(buyer, '甲'), sayMany(other, '乙'), cutLines()])
  await buyer.waitForTimeout(3500)

  const expected = (name: string) => Array.from({ length: 500 }, (_, index) => `${name}${index + 1}`)
  for (const page of [buyer, other]) {
    const texts = await said(page)
    for (const name of ['甲', '乙'])
      assert.deepEqual(
        texts.filter((text) => text.startsWith(name)),
        expected(name),
      )
  }
  await context.close()

  await buyer.reload()
  await phone.quiet()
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
