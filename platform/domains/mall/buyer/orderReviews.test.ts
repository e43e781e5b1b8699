/*
 * Runs one scenario for each kind of goods: a rejected batch, an accepted one, and an attempt
 * through another kind's endpoint. The steps build on each other within a single platform.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '../../../index'
import { signIn, testCaller } from '../../../testCaller'
import { orders, type Order } from '../records/orders'

test.each([
  ['mall', '/product'],
  ['dealer', '/dealer/product'],
  ['warehouse', '/warehouse/product'],
] as const)(
  'a review of a %s order appears with the goods of that kind, and one invalid review rejects the whole batch',
  async (kind, prefix) => {
    const platform = createPlatform()
    const call = testCaller(platform)
    const buyer = await signIn(platform)
    const order = platform
      .db(orders)
      .find(
        ({ userId, lines }: Order) =>
          userId === 2 && lines.length === 2 && lines.every(({ status, isReviewed }) => status === 3 && !isReviewed),
      )!
    // Changing the kind of one suitable order spares the test a separate order per kind.
    order.kind = kind
    // Score 2 is stored as evaluation 2, bad, which is why `newest` asks for `evaluate` "2".
    const [one, two] = order.lines.map(({ id }) => ({ orderItemId: id, describeScore: 2 }))
    const add = (...list: object[]) => call(`POST ${prefix}/comm/add`, { isAnonymous: 1, list }, buyer)
    const newest = async () => (await call(`POST ${prefix}/comm/1/1`, { prodId: order.lines[0]!.goods.prodId, evaluate: '2' })).rows[0]

    expect((await add({ ...one, content: '第一次' }, { ...two, describeScore: 0 })).msg).toBe('请为商品评分')
    // The first review was valid, so its absence proves that nothing is written before the whole
    // batch is checked.
    expect((await newest())?.content).not.toBe('第一次')
    expect((await add({ ...one, content: '第二次' }, two!)).code).toBe(200)
    expect(await newest()).toMatchObject({ content: '第二次', username: '匿名用户' })

    const other = kind === 'mall' ? '/dealer/product' : '/product'
    // The line exists, but under a different kind, so it is reported as not found.
    expect((await call(`POST ${other}/comm/add`, { list: [one] }, buyer)).msg).toBe('订单不存在')
    platform.close()
  },
)
