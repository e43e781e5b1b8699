/*
 * Exercises the platform from outside, through its HTTP endpoints and message connections, and
 * looks into its tables, schedule and sockets where a reply alone wouldn't show the result. Before
 * each test a new platform with demo records and a fixed clock is created, so tests can't see each
 * other's changes and time passes only when a test advances it. Within a test the order of calls
 * matters: many steps use tokens, SMS codes or records that earlier steps have created or used up.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { bankCards, smsCodes } from './domains/people/records'
import { products } from './domains/mall/records/goods'
import { createPlatform, type Platform } from './index'
import { signIn, testCaller } from './testCaller'

const seller = '13800000001'
const buyer = '13800000002'
/**
 * Months count from 0, so this is 1 May 2026, 04:00 UTC, which is 12:00 in China (UTC+8).
 */
const noon = Date.UTC(2026, 4, 1, 4)

let platform: Platform
let call: ReturnType<typeof testCaller>
beforeEach(() => {
  platform = createPlatform({ now: noon })
  call = testCaller(platform)
})
afterEach(() => platform.close())

/**
 * Reads the code from the table, where the phone number serves as the record's id. Throws if there
 * is no code for the phone, so a code has to be requested first.
 */
const sentCode = (phone: string) => platform.db(smsCodes).need(phone, 'no code').code

test('a token only works for the endpoints of its own role', async () => {
  const user = await signIn(platform, seller)
  const store = (await call('POST /business/token', undefined, user)).data
  const storeApi = testCaller(platform, '/store-api')
  const takeout = (await storeApi('POST /wmstore/takeout/login', { token: user })).data
  expect(takeout.QmBusiness.isAuditing).toBe(2)
  expect((await call('GET /user/getInfo', undefined, user)).data).toMatchObject({ phonenumber: seller, isReal: 1 })
  // Tokens of other roles, an invented one and a missing one all end in the same 401, because
  // `toCall` throws `signedOut` for each of these cases.
  for (const other of [store, takeout.access_token, 'invented', undefined])
    expect((await call('GET /user/getInfo', undefined, other)).code).toBe(401)
  // The token travels in the body here, so the login endpoint itself has to refuse it: hence 500
  // and not 401.
  expect((await storeApi('POST /wmstore/takeout/login', { token: store })).code).toBe(500)
  expect((await call('POST /business/token', undefined, await signIn(platform, buyer))).data).toBe('')
})

test('a token stops working when it is ended or expires', async () => {
  const [first, second] = [await signIn(platform), await signIn(platform)]
  // Ending one token must leave the other one usable, which the next two calls check.
  platform.tokens.end(first)
  expect((await call('GET /user/getInfo', undefined, first)).code).toBe(401)
  expect((await call('GET /user/getInfo', undefined, second)).code).toBe(200)
  platform.schedule.advance(31 * 24 * 3600_000)
  expect((await call('GET /user/getInfo', undefined, second)).code).toBe(401)
})

test('an SMS code works once, only for a few minutes, and only for the phone that received it', async () => {
  const logIn = async (phonenumber: string, code: string) => (await call('POST /user/phoneLogin', { phonenumber, code })).code
  await call(`GET /user/getCode?phone=${buyer}`)
  const code = sentCode(buyer)
  // The wrong phone is tried first: this failure must not use up the code, or the buyer's login
  // after it would be refused.
  expect(await logIn(seller, code)).toBe(500)
  expect(await logIn(buyer, code)).toBe(200)
  expect(await logIn(buyer, code)).toBe(500)
  await call(`GET /user/getCode?phone=${buyer}`)
  platform.schedule.advance(6 * 60_000)
  // `sentCode` would throw if the record were gone, so this login is refused although the code is
  // still stored.
  expect(await logIn(buyer, sentCode(buyer))).toBe(500)
})

test('an unknown phone number gets an account with its first SMS login and keeps it for the next', async () => {
  const phone = '13911112222'
  const enter = async () => {
    await call(`GET /user/getCode?phone=${phone}`)
    const { data } = await call('POST /user/phoneLogin', { phonenumber: phone, code: sentCode(phone) })
    return (await call('GET /user/getInfo', undefined, data.access_token)).data
  }
  // No code has been requested for this phone yet, so a made-up one must not create an account.
  expect((await call('POST /user/phoneLogin', { phonenumber: phone, code: '000000' })).code).toBe(500)
  const first = await enter()
  expect(first.nickName).toBe('用户2222')
  // `enter` requests a new code on each run, since the first one is used up by the first login.
  expect((await enter()).userId).toBe(first.userId)
})

test('a new user can register and reset a forgotten password', async () => {
  const phone = '13912345678'
  const form = { userName: 'newcomer', passWord: 'secret1', phone }
  expect((await call('POST /user/check', { ...form, userName: 'linxia' })).msg).toBe('用户名已被使用')
  expect((await call('POST /user/check', form)).code).toBe(200)
  await call(`GET /user/getCode?phone=${phone}`)
  expect((await call('POST /user/register', { ...form, code: sentCode(phone), inviterId: '' })).code).toBe(200)

  await call(`GET /user/getCode?phone=${phone}`)
  // The same code serves several calls: neither checking it nor the refused change for user 1 may
  // use it up. Only the successful password change does, so the third `updateUser` fails.
  const proof = { phone, code: sentCode(phone) }
  const userId = (await call('POST /user/chekCode', proof)).data
  expect((await call('PUT /user/updateUser', { ...proof, userId: 1, password: 'stolen1' })).code).toBe(500)
  expect((await call('PUT /user/updateUser', { ...proof, userId, password: 'secret2' })).code).toBe(200)
  expect((await call('PUT /user/updateUser', { ...proof, userId, password: 'secret3' })).code).toBe(500)
  expect((await call('POST /user/login', { userName: 'newcomer', password: 'secret1' })).code).toBe(500)
  expect((await call('POST /user/login', { userName: 'newcomer', password: 'secret2' })).code).toBe(200)
})

test('a WeChat account signs in once a phone is bound to it', async () => {
  const wechat = { openid: 'wechat-one', token: 'token-wechat-one' }
  expect((await call('POST /user/wxLogin', { ...wechat, token: 'other' })).code).toBe(500)
  // Before the binding, the login returns only what is needed to bind a phone. The same login
  // afterwards yields an access token for the account with that phone.
  const { openId } = (await call('POST /user/wxLogin', wechat)).data
  await call(`GET /user/getCode?phone=${buyer}`)
  expect((await call('POST /user/wxBinding', { openId, phone: buyer, code: sentCode(buyer) })).code).toBe(200)
  const { access_token } = (await call('POST /user/wxLogin', wechat)).data
  expect((await call('GET /user/getInfo', undefined, access_token)).data.phonenumber).toBe(buyer)
})

test('switching accounts needs an earlier login on the same device', async () => {
  const token = await signIn(platform, buyer)
  // Calls `platform.fetch` directly because the device is its second argument. The body is parsed
  // as JSON even without a matching content type, as `readBody` leaves only multipart forms and
  // GET requests unread.
  const toSeller = (device?: string) =>
    platform
      .fetch(
        new Request('http://platform.test/api/user/switchUser', {
          method: 'POST',
          headers: { Authorization: `Bearer ${token}` },
          body: '{"userId":1}',
        }),
        device,
      )
      .then((response) => response.json())
  expect((await toSeller()).msg).toBe('请重新登录该账号')
  await signIn(platform, seller)
  // The seller's login counts only for the device on which it happened, so another device is still
  // refused.
  expect((await toSeller('another phone')).msg).toBe('请重新登录该账号')
  const { access_token } = (await toSeller()).data
  expect((await call('GET /user/getInfo', undefined, access_token)).data.phonenumber).toBe(seller)
})

test('a bank card can only be unbound by its owner', async () => {
  const [card] = platform.db(bankCards).list()
  // The stranger tries first, as the card no longer exists after the owner's call.
  expect((await call(`DELETE /user/bank/${card!.id}`, undefined, await signIn(platform, buyer))).code).toBe(500)
  expect((await call(`DELETE /user/bank/${card!.id}`, undefined, await signIn(platform, seller))).code).toBe(200)
  expect(platform.db(bankCards).count()).toBe(0)
})

test('minor mode is switched off with its password or with a code sent to the parent', async () => {
  const token = await signIn(platform)
  const set = async (body: object) => (await call('POST /live/teen/set', body, token)).code
  const on = { status: 1, phone: '13700000000', password: '1234', age: '9' }
  // The calls run in this order: switching on works, then a different password can neither replace
  // the first one nor switch the mode off.
  expect([await set(on), await set({ ...on, password: '9999' }), await set({ status: 0, password: '9999' })]).toEqual([200, 500, 500])
  expect((await call('GET /user/getInfo', undefined, token)).data.isTeen).toBe(1)
  await call('POST /live/teen/close/sms', {}, token)
  // The code is looked up under the phone given when the mode was switched on, not under the
  // account's own phone.
  expect(await set({ status: 0, sms: sentCode(on.phone) })).toBe(200)
  expect([await set(on), await set({ status: 0, password: '1234' })]).toEqual([200, 200])
})

test('points can be sent to another user, but neither a negative amount nor more than the balance', async () => {
  const token = await signIn(platform, buyer)
  await call('POST /user/point/send/code', undefined, token)
  const send = async (num: number) => (await call('POST /user/point/send', { num, phone: seller, code: sentCode(buyer) }, token)).code
  // The balance is 860: 861 is one too many, and sending 60 leaves the 800 expected below. One
  // code serves all three calls, so the refused ones must not use it up.
  expect([await send(-5), await send(861), await send(60)]).toEqual([500, 500, 200])
  expect((await call('GET /user/getInfo', undefined, token)).data.point).toBe(800)
})

test('decodes its own share codes and rejects other texts', async () => {
  const shared = { appName: 'orvanetess', user: 'OR100001', sort: 'product', id: 7 }
  const { msg } = await call('POST /user/clipboard/encrpt', shared)
  expect(msg).toContain('【口令】')
  // The share code is found even with other text in front of it. The next text has the same
  // marker, but its content can't be decoded.
  expect(JSON.parse((await call('POST /user/clipboard/decrypt', `看看这个 ${msg}`)).msg)).toEqual(shared)
  expect((await call('POST /user/clipboard/decrypt', '【口令】别的应用 ￥abc￥')).code).toBe(404)
})

/**
 * Uploads a file and returns a function that downloads it, optionally with a `Range` header. No
 * content type is set by hand: `Request` derives it from the form, including the boundary that
 * separates the parts.
 */
const upload = async (file: File) => {
  const form = new FormData()
  form.append('file', file)
  const reply = await platform.fetch(new Request('http://platform.test/api/file/upload', { method: 'POST', body: form }))
  const { url } = (await reply.json()).data
  return (range = '') => platform.fetch(new Request(`http://platform.test${url}`, { headers: range ? { Range: range } : {} }))
}

test('an upload can be downloaded unchanged, in full or by range', async () => {
  // Runs through all byte values from 0 to 255, so any treatment of the file as text would damage
  // it visibly.
  const bytes = Uint8Array.from({ length: 1000 }, (_, index) => index % 256)
  const open = await upload(new File([bytes], '照片.PNG', { type: 'image/png' }))
  const whole = await open()
  expect(whole.headers.get('content-type')).toBe('image/png')
  expect(new Uint8Array(await whole.arrayBuffer())).toEqual(bytes)
  // The end of an HTTP range is inclusive, so 10-19 means ten bytes, while `slice(10, 20)` leaves
  // out index 20.
  const part = await open('bytes=10-19')
  expect([part.status, part.headers.get('content-range')]).toEqual([206, 'bytes 10-19/1000'])
  expect(new Uint8Array(await part.arrayBuffer())).toEqual(bytes.slice(10, 20))
})

test('uploaded HTML and SVG files are only served as downloads', async () => {
  // Each file claims to be `text/html`. If that type were passed on, a browser could run the
  // script with the rights of the platform's own pages.
  for (const name of ['a.html', 'a.svg', 'a']) {
    const reply = await (await upload(new File(['<script>1</script>'], name, { type: 'text/html' })))()
    expect(reply.headers.get('content-type')).toBe('application/octet-stream')
    expect(reply.headers.get('content-disposition')).toBe('attachment')
  }
})

test('messages reach every connection of their receiver and nobody else', async () => {
  const open = (token: string, senderType: number) => {
    const peer = { send: vi.fn(), close: vi.fn() }
    const end = platform.connect(peer)
    // An empty message before the login must neither count as the login nor break the connection.
    end.onMessage('')
    end.onMessage(JSON.stringify({ token, senderType }))
    return { ...peer, ...end }
  }
  const token = await signIn(platform, seller)
  const store = (await call('POST /business/token', undefined, token)).data
  const [first, second, shop] = [open(token, 1), open(token, 1), open(store, 2)]
  const other = open(await signIn(platform, buyer), 1)
  const heard = vi.fn()
  platform.sockets.onFrame(heard)

  second.onClose()
  expect(platform.sockets.sendTo(1, 1, 'hello')).toBe(true)
  // `first` alone gets the text: `second` is closed, and `shop` belongs to the same user and also
  // has id 1, so only its `senderType` keeps it apart.
  expect([first, second, shop, other].map(({ send }) => send.mock.calls.length)).toEqual([1, 0, 0, 0])
  shop.onMessage('{"msgType":1}')
  shop.onMessage('no json')
  // Text that isn't JSON is dropped without reaching the listener, so just one frame is heard.
  expect(heard).toHaveBeenCalledExactlyOnceWith({ msgType: 1 }, expect.objectContaining({ senderType: 2, id: 1, userId: 1 }))

  // A user's token can't connect as a store.
  const impostor = open(token, 2)
  expect(impostor.close).toHaveBeenCalled()
})

test('regions are listed from the provinces down to the districts', async () => {
  const names = async (id: number) => (await call(`GET /allocation/addressList/${id}`)).map(({ name }: { name: string }) => name)
  expect(await names(0)).toHaveLength(34)
  expect(await names(330000)).toContain('杭州市')
  expect(await names(330100)).toContain('西湖区')
  // A district is the lowest level and gives an empty list, not an error.
  expect(await names(330106)).toEqual([])
  const letters = Object.fromEntries(
    (await call('GET /allocation/addressList/0')).map((node: { name: string; sortCode: string }) => [node.name, node.sortCode]),
  )
  // 重庆市 is the tricky case: its first character is also read "zhong", but in this name it is
  // "chong", hence C.
  expect(letters).toMatchObject({ 安徽省: 'A', 重庆市: 'C', 辽宁省: 'L', 浙江省: 'Z' })
})

test('the goods list applies each filter and sort order', async () => {
  const list = async (filter: object, page = '1/400') => (await call(`POST /product/list/${page}`, filter)).data
  // Empty fields and the open range "0," mean no restriction. This list is the reference for the
  // checks below, so the page size of 400 must not be smaller than the number of goods.
  const all = await list({ keywords: '', price: '', priceRange: '0,', tag: '' })
  expect(all.total).toBeGreaterThanOrEqual(320)

  type Card = { id: number; prodName: string; price: number; soldNum: number; shopId: number; brandId: number; refPoints: number }
  // Pairs a filter with a predicate that picks the same goods from the full list. Comparing the
  // ids in order also shows that filtering keeps the list's order.
  const filters: [object, (card: Card) => boolean][] = [
    [{ keywords: 'X20 手机' }, ({ prodName }) => /X20/.test(prodName) && /手机/.test(prodName)],
    [{ priceRange: '100,200' }, ({ price }) => price >= 100 && price <= 200],
    [{ shopId: '1' }, ({ shopId }) => shopId === 1],
    [{ brandId: 5 }, ({ brandId }) => brandId === 5],
    [{ pointNum: 0.01 }, ({ refPoints }) => refPoints > 0],
  ]
  for (const [filter, test] of filters) {
    const { data, total } = await list(filter)
    expect(
      data.map(({ id }: Card) => id),
      JSON.stringify(filter),
    ).toEqual(all.data.filter(test).map(({ id }: Card) => id))
    // Without this, a filter that matches nothing on both sides would pass.
    expect(total).toBeGreaterThan(0)
  }
  expect((await list({ categoryId: 10000 })).total).toBe(16)

  const cheapest = (await list({ price: 'asc' }, '1/10')).data.map(({ price }: Card) => price)
  // Compares prices instead of ids, because goods with equal prices may come in either order.
  expect(cheapest).toEqual(
    all.data
      .map(({ price }: Card) => price)
      .sort((a: number, b: number) => a - b)
      .slice(0, 10),
  )
  const pages = [...(await list({}, '1/10')).data, ...(await list({}, '2/10')).data]
  expect(pages).toEqual(all.data.slice(0, 20))
})

test('every product has one SKU for each combination of its specifications', () => {
  const all = platform.db(products).list()
  for (const { skuTree, skuList } of all) {
    // Builds the expected keys one specification at a time, with the last one varying fastest.
    // Specifications 1 (values 11, 12) and 2 (value 21) would give "1:11;2:21;" and "1:12;2:21;".
    const keys = skuTree.reduce(
      (found, { id, children }) => found.flatMap((key) => children.map((value) => `${key}${id}:${value.id};`)),
      [''],
    )
    expect(skuList.map(({ properties }) => properties)).toEqual(keys)
  }
  expect(new Set(all.map(({ skuTree }) => skuTree.length))).toEqual(new Set([1, 2, 3]))
  expect(all.some(({ skuList }) => skuList.every(({ actualStocks }) => !actualStocks))).toBe(true)
})

test('favourites are toggled on a product, added from the basket and removed from the favourites list', async () => {
  const token = await signIn(platform, seller)
  const count = async () => (await call('POST /product/favourite/list/1/16', { prodName: '', status: '' }, token)).total
  const favour = (body: object) => call('POST /product/favourite', body, token)
  await favour({ prodId: 5, shopId: 7 })
  expect((await call('GET /product/5', undefined, token)).data.favorite).toBe(true)
  // Product 5 is a favourite already. With `ignore` it stays one instead of being toggled off, so
  // the count is 2.
  await favour({ prodId: '5,6', ignore: 1 })
  expect(await count()).toBe(2)
  // A list without `ignore` only removes: product 7 was no favourite and must not become one.
  await favour({ prodId: '5,6,7' })
  expect(await count()).toBe(0)
})

test('delayed work runs in order as the clock moves, unless it is cancelled', () => {
  const done: string[] = []
  const { schedule } = platform
  schedule.after(2000, () => done.push('second'))
  // The inner work is due at 1000 + 500 = 1500, before "second" at 2000. This works only if the
  // clock stands at 1000 while the callback runs, not already at the target of `advance`.
  schedule.after(1000, () => {
    done.push('first')
    schedule.after(500, () => done.push('between'))
  })
  // `after` returns a function that cancels the work, called here at once.
  schedule.after(1500, () => done.push('cancelled'))()
  schedule.advance(2000)
  expect(done).toEqual(['first', 'between', 'second'])
  expect(schedule.now()).toBe(noon + 2000)
})

test('answers 404 to an unknown endpoint and logs it once', async () => {
  // Keeps the expected warning out of the test output and counts it. The second request gets no
  // warning because the address has already been reported.
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect((await call('GET /nowhere')).code).toBe(404)
  await call('GET /nowhere')
  expect(warn).toHaveBeenCalledExactlyOnceWith('[platform] 接口不存在: GET /api/nowhere')
  warn.mockRestore()
})
