/*
 * Keeps the delivery addresses of users and the searches they made on the map. A sent form is read
 * and checked, gets a position worked out from its region and street, and is then stored. Adding,
 * updating and deleting each end by settling which address is the default, after the table has
 * changed. Lists are turned into the app's format only on the way out.
 */
import type { AddressForm, AddressRegion, UserAddress } from '@/api/addresses'
import type { SearchKeyword } from '@/api/search'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse } from '../../replies'
import type { Call } from '../../routes'
import { demoUser } from '../people/records'
import { locateAddress } from './map/regionsOnMap'

/**
 * The form's text `id` and `status` become a number and a boolean here. The coordinates derive
 * from `address` and `info`, so they must be worked out again whenever either changes.
 */
export interface StoredAddress extends Omit<AddressForm, 'id' | 'status'> {
  id: number
  userId: number
  isDefault: boolean
  longitude: number
  latitude: number
}

type AddressDraft = Omit<StoredAddress, 'id' | 'longitude' | 'latitude'>

/**
 * Gives text such as "浙江省杭州市西湖区", in which region names are then searched for. Empty or absent
 * parts add nothing.
 */
const regionNames = ({ province_name, city_name, area_name, street_name }: AddressRegion) =>
  [province_name, city_name, area_name, street_name].join('')

/** Adds the position, from which shops tell whether they deliver there. */
function withPosition<Address extends Pick<StoredAddress, 'address' | 'info'>>(address: Address) {
  // There is no position if the text names no known province, city or district.
  const position = locateAddress(regionNames(address.address), address.info)
  if (!position) throw refuse('请选择所在地区')
  return { ...address, ...position }
}

/**
 * Also serves as the list of region fields that a form may set: `readForm` copies these keys and
 * drops others.
 */
const noRegion: AddressRegion = {
  lon: '',
  lat: '',
  province_id: '',
  province_name: '',
  city_id: '',
  city_name: '',
  area_id: '',
  area_name: '',
  street_id: '',
  street_name: '',
}

const hangzhou = (area_id: number, area_name: string): AddressRegion => ({
  ...noRegion,
  province_id: 330000,
  province_name: '浙江省',
  city_id: 330100,
  city_name: '杭州市',
  area_id,
  area_name,
})

/**
 * Exactly one draft per user is marked as default, because this initial data does not pass through
 * `keepOneDefault`.
 */
const demoAddresses = (userId: number, consignee: string, phone: string): AddressDraft[] => {
  const shared = { userId, consignee, phone, areaCode: '+86', isDefault: false }
  return [
    { ...shared, title: '家', address: hangzhou(330106, '西湖区'), info: '文苑路88号枫林花园6幢2单元1203室', isDefault: true },
    { ...shared, title: '公司', address: hangzhou(330108, '滨江区'), info: '江南大道1288号星河科技园B座9楼' },
    { ...shared, title: '', address: hangzhou(330102, '上城区'), info: '清波街15号', consignee: '林阿姨' },
  ]
}

/** Delivery addresses. One address of each user is the default. */
export const userAddresses = table<StoredAddress>('userAddresses', () =>
  [...demoAddresses(demoUser.seller, '林夏', '13800000001'), ...demoAddresses(demoUser.buyer, '陈默', '13800000002')].map(withPosition),
)

const placeSearches = table<SearchKeyword & { id: number; userId: number }>('placeSearches')
const KEPT_SEARCHES = 20

/** An address as the app reads it in lists. */
export function toUserAddress({ userId, isDefault, address, ...row }: StoredAddress): UserAddress {
  // Takes `lon` and `lat` out of the flat fields. The JSON text in `address` still holds the whole
  // region.
  const { lon: _, lat: __, ...names } = address
  return { ...names, ...row, user_id: userId, status: isDefault ? 1 : 0, address: JSON.stringify(address) }
}

function readForm({ body, text }: Call<'user'>) {
  // `Object(undefined)` is an empty object, so a missing address leads to the refusal below
  // instead of a TypeError.
  const sent = Object((body as Partial<AddressForm> | undefined)?.address) as Record<string, unknown>
  const region = Object.fromEntries(Object.keys(noRegion).map((key) => [key, sent[key] ?? '']))
  const form = {
    consignee: text('consignee'),
    phone: text('phone'),
    areaCode: text('areaCode') || '+86',
    title: text('title'),
    info: text('info'),
    address: region as unknown as AddressRegion,
  }
  if (!form.consignee || !form.phone || !form.info) throw refuse('请填写完整的收货信息')
  if (!region.province_name) throw refuse('请选择所在地区')
  return withPosition(form)
}

/** The address book, and the search history of the map. */
export function serveAddressBook({ api, db }: Platform) {
  const listOf = (userId: number) => db(userAddresses).list({ userId })

  /** Makes one address the default: the changed one if it is marked so, else the current default, else the first other one. */
  function keepOneDefault(userId: number, changed?: StoredAddress) {
    // Rows are compared by identity, so `changed` must be the very object that this list holds.
    const all = listOf(userId)
    // With rows A (default) and B, unmarking A picks B. If A is the only row, the last fallback
    // keeps it as the default.
    const chosen = changed?.isDefault ? changed : (all.find((row) => row.isDefault) ?? all.find((row) => row !== changed) ?? changed)
    for (const row of all) row.isDefault = row === chosen
  }

  api.get('/user/getAddress', 'user', ({ user }) => {
    const list = listOf(user.id).map(toUserAddress)
    return { code: 200, msg: '查询成功', rows: list, total: list.length }
  })

  api.post('/user/addAddress', 'user', (call) => {
    const added = db(userAddresses).add({ ...readForm(call), userId: call.user.id, isDefault: call.text('status') === '1' })
    keepOneDefault(call.user.id, added)
    return ok(added.id, '新增成功')
  })

  api.post('/user/updateAddress', 'user', (call) => {
    const userId = call.user.id
    // The `userId` condition makes another user's address count as not found.
    const address = db(userAddresses).need(call.text('id'), '地址不存在', { userId })
    // `readForm` runs before anything is assigned, so a refused form leaves the stored address as
    // it was.
    Object.assign(address, readForm(call), { isDefault: call.text('status') === '1' })
    keepOneDefault(userId, address)
    return ok(null, '修改成功')
  })

  api.delete('/user/deletedAddress/:id', 'user', ({ user, text }) => {
    db(userAddresses).need(text('id'), '地址不存在', { userId: user.id })
    db(userAddresses).remove(text('id'))
    // If the default was deleted, the first remaining address takes its place. With none left,
    // nothing happens.
    keepOneDefault(user.id)
    return ok(null, '删除成功')
  })

  api.post('/user/address/search', 'user', ({ user }) => {
    const latestFirst = db(placeSearches).list({ userId: user.id }).reverse()
    return ok(latestFirst.map(({ id, keywords }): SearchKeyword => ({ id, keywords })))
  })

  api.post('/user/address/search/add', 'user', ({ user, text }) => {
    const own = { userId: user.id, keywords: text('keywords') }
    if (!own.keywords) throw refuse('请输入搜索内容')
    // Removing the same keywords first avoids duplicates and moves a repeated search to the newest
    // place.
    db(placeSearches).removeAll(own)
    db(placeSearches).add(own)
    // With 21 searches the slice holds the oldest one; with 20 or fewer it is empty.
    for (const { id } of db(placeSearches).list({ userId: user.id }).slice(0, -KEPT_SEARCHES)) db(placeSearches).remove(id)
    return ok(null)
  })

  api.post('/user/address/search/del/all', 'user', ({ user }) => {
    db(placeSearches).removeAll({ userId: user.id })
    return ok(null, '删除成功')
  })
}
