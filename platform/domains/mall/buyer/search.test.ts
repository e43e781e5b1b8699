import { afterEach, beforeEach, expect, test } from 'vitest'
import { createPlatform, type Platform } from '../../../index'
import { signIn, testCaller } from '../../../testCaller'

let platform: Platform
let call: ReturnType<typeof testCaller>
beforeEach(() => {
  platform = createPlatform()
  call = testCaller(platform)
})
afterEach(() => platform.close())

const words = (reply: { data: { keywords: string }[] }) => reply.data.map(({ keywords }) => keywords)

test('keeps each search once, latest first, separately for every user and feature', async () => {
  const [buyer, newcomer] = [await signIn(platform), await signIn(platform, '13800000003')]
  for (const keywords of ['茶', 'A&B', '', '茶']) await call('POST /product/list/1/10', { keywords }, newcomer)
  await call('POST /house/search/history/add', { keywords: '两居' }, newcomer)
  expect(words(await call('POST /product/search/history', undefined, newcomer))).toEqual(['茶', 'A&B'])
  expect(words(await call('POST /house/search/history', undefined, newcomer))).toEqual(['两居'])
  expect(words(await call('POST /product/search/history', undefined, buyer))).not.toContain('A&B')
  expect((await call('POST /product/search/history')).code).toBe(401)
})

test('a deletion persists and affects only its owner', async () => {
  const [buyer, seller] = [await signIn(platform), await signIn(platform, '13800000001')]
  const list = async (token: string) => (await call('POST /product/search/history', undefined, token)).data
  const [first, ...others] = await list(buyer)
  await call('POST /product/search/history/del', { id: first.id, all: false }, seller)
  expect(await list(buyer)).toHaveLength(others.length + 1)
  await call('POST /product/search/history/del', { id: first.id, all: false }, buyer)
  expect(await list(buyer)).toEqual(others)
  await call('POST /product/search/history/del', { id: '', all: true }, buyer)
  expect(await list(buyer)).toEqual([])
  expect(await list(seller)).not.toEqual([])
})

test('every suggestion and hint finds goods', async () => {
  const first = words(await call('POST /product/search/guess'))
  expect(words(await call('POST /product/search/guess'))).not.toEqual(first)
  const hints = words(await call('POST /product/hints', { keywords: '手机' }))
  expect(hints.every((hint) => hint.includes('手机'))).toBe(true)
  for (const keywords of [...first, ...hints])
    expect((await call('POST /product/list/1/10', { keywords })).data.total, keywords).toBeGreaterThan(0)
})
