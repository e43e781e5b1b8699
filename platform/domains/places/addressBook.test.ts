/*
 * Calls the address routes as a signed-in user and judges the result mostly by reading the address
 * list back. A new platform, caller and token are set up before each test, and the platform is
 * closed after it. The tests lean on the demo addresses that the user starts with, and on new
 * addresses coming last in the list.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { UserAddress } from '@/api/addresses'
import { createPlatform, type Platform } from '../../index'
import { signIn, testCaller } from '../../testCaller'

let platform: Platform
let call: ReturnType<typeof testCaller>
let token: string
beforeEach(async () => {
  platform = createPlatform()
  call = testCaller(platform)
  token = await signIn(platform)
})
afterEach(() => platform.close())

const form = {
  id: '',
  consignee: '许知远',
  phone: '13912345678',
  areaCode: '+86',
  title: '',
  info: '长江路1号',
  status: '0',
  address: { province_id: 310000, province_name: '上海市', city_name: '上海市', area_name: '徐汇区' },
}
/**
 * The default for `owner` is evaluated at each call, so it picks up the token of the current test.
 */
const list = async (owner = token): Promise<UserAddress[]> => (await call('GET /user/getAddress', undefined, owner)).rows
const defaults = async (owner = token) => (await list(owner)).filter(({ status }) => status === 1).map(({ info }) => info)

test('a user always has one default address', async () => {
  const [first, second] = await list()
  await call('POST /user/addAddress', { ...form, status: '1' }, token)
  expect(await defaults()).toEqual(['长江路1号'])
  const added = (await list()).at(-1)!
  // Takes the mark off the current default. No row is marked then, so the first other address
  // takes over.
  await call('POST /user/updateAddress', { ...form, id: added.id, status: '0' }, token)
  expect(await defaults()).toEqual([first!.info])
  await call(`DELETE /user/deletedAddress/${first!.id}`, undefined, token)
  expect(await defaults()).toEqual([second!.info])

  const newcomer = await signIn(platform, '13800000003')
  // The form says status "0", yet a user's only address becomes the default.
  await call('POST /user/addAddress', form, newcomer)
  expect(await defaults(newcomer)).toEqual(['长江路1号'])
})

test('saves an address as it was sent, with a position in its region', async () => {
  const { data: id } = await call('POST /user/addAddress', form, token)
  const saved = (await list()).at(-1)!
  expect(saved).toMatchObject({ id, consignee: '许知远', city_name: '上海市', info: '长江路1号' })
  expect(JSON.parse(saved.address)).toMatchObject({ area_name: '徐汇区', street_name: '' })
  // The position is made up around the district, so only closeness to Shanghai can be expected.
  expect(Math.abs(Number(saved.longitude) - 121.47)).toBeLessThan(0.5)
  expect(Math.abs(Number(saved.latitude) - 31.23)).toBeLessThan(0.5)
})

test('a user cannot change or delete the address of another user', async () => {
  const [own] = await list()
  const other = await signIn(platform, '13800000001')
  expect((await call('POST /user/updateAddress', { ...form, id: own!.id }, other)).code).toBe(500)
  expect((await call(`DELETE /user/deletedAddress/${own!.id}`, undefined, other)).code).toBe(500)
  // Compares by value, so this also shows that the refused update changed no field.
  expect(await list()).toContainEqual(own)
})
