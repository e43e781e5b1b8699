import type { UsedCarStore, UsedCarStoreForm, UsedCarStoreStaff, UsedCarUser } from '@/api/carStores'
import type { Platform } from '../../../platform'
import type { Records } from '../../../records'
import { ok, refuse, rows } from '../../../replies'
import type { User } from '../../people/records'
import { toRow } from '../buyer/market'
import { demoBrands } from '../catalogue'
import { cars, isOnSale } from '../records/cars'
import { employees, profiles, stores, type Profile, type Store } from '../records/stores'

const REVIEW_DELAY = 6000

export const countOnSale = (db: Records, businessId: number) => db(cars).count((car) => car.businessId === businessId && isOnSale(car))

const storeOf = (db: Records, user: User) => db(stores).find({ ownerId: user.id })

/** The user's own store, once it has been approved. */
export const approvedStoreOf = (db: Records, user: User) => db(stores).find({ ownerId: user.id, state: 1 })

/** The store whose reservations a user handles: their own, or the one that employs them. */
export function workplaceOf(db: Records, user: User): number {
  const store = approvedStoreOf(db, user)?.id ?? db(employees).find({ userId: user.id })?.storeId
  if (!store) throw refuse('您还不是商家或店铺员工')
  return store
}

const profileOf = (db: Records, { id, nickName, avatar }: User): Profile => db(profiles).get(id) ?? { id, userName: nickName, pic: avatar }

/** A user's profile, as others see it. */
export const publicProfileOf = (db: Records, user: User) => profileOf(db, user)

function checkName(name: string) {
  if (name.length < 2 || name.length > 24 || /[@<>/]/.test(name)) throw refuse('名称需为2-24个字符，且不能包含@、<、>、/')
}

/** Removes the province: "浙江省杭州市" becomes "杭州市". A municipality stays as it is. */
const cityOf = (areaName: string) => areaName.replace(/^.+?(省|自治区)(?=.)/, '')

/** Leaves out the documents that name a person, except for the store's owner. */
function toStore({ db }: Platform, { ownerId, state: _, ...store }: Store, user: User): UsedCarStore {
  const shown = { ...store, carNum: countOnSale(db, store.id) }
  return ownerId === user.id ? shown : { ...shown, idCard: '', idCard1: '', storeLeasePic: '', reason: '' }
}

const requiredFields = [
  ['licenseImageId', '请上传营业执照'],
  ['idCard', '请上传法人代表身份证人像面'],
  ['idCard1', '请上传法人代表身份证国徽面'],
  ['businessPic', '请上传门店照片'],
  ['storeLeasePic', '请上传店铺租赁合同照片'],
  ['businessName', '请输入店铺名称'],
  ['areaName', '请输入店铺地址'],
  ['street', '请输入店铺详细地址'],
] as const

/** Sellers' profiles, stores and store applications. */
export function serveCarStores(platform: Platform) {
  const { api, db, schedule } = platform

  api.get('/car/user', 'user', ({ user }) => {
    const store = storeOf(db, user)
    return ok<UsedCarUser>({
      ...profileOf(db, user),
      isReal: user.realName ? '1' : '0',
      businessCertification: store ? `${store.state}` : '0',
      businessId: store?.id ?? null,
      employerId: db(employees).find({ userId: user.id })?.storeId ?? null,
    })
  })

  api.post('/car/user/update', 'user', ({ user, text, pick }) => {
    checkName(text('userName'))
    Object.assign(db(profiles).get(user.id) ?? db(profiles).add(profileOf(db, user)), pick<Profile>('userName', 'pic'))
    return ok(null, '编辑成功')
  })

  api.get('/car/user/info', 'user', ({ user }) => ok({ phonenumber: user.phone }))

  api.get('/car/business/:id', 'user', ({ text, user }) => {
    const store = db(stores).need(text('id'), '店铺不存在')
    if (store.state !== 1 && store.ownerId !== user.id) throw refuse('店铺不存在')
    return ok(toStore(platform, store, user))
  })

  const listCars = (businessId: number) => db(cars).list((car) => car.businessId === businessId && isOnSale(car))

  api.post('/car/business/brandList', 'user', ({ number }) => {
    const sold = new Set(listCars(number('id')).map(({ brandId }) => Number(brandId)))
    return ok(demoBrands.filter(({ id }) => sold.has(id)))
  })

  // The store's page does not paginate, so the reply holds all cars.
  api.post('/car/business/carList', 'user', ({ number }) => rows(listCars(number('id')), { pageNum: 1, pageSize: 1000 }, toRow))

  api.post('/car/business/add', 'user', ({ user, text, pick }) => {
    if (!user.realName) throw refuse('请先进行实名认证')
    const existing = storeOf(db, user)
    if (existing?.state === 1) throw refuse('您已入驻，无需重复申请')
    if (existing?.state === 2) throw refuse('您的申请正在审核中')
    for (const [field, missing] of requiredFields) if (!text(field)) throw refuse(missing)
    if (text('businessName').length > 30) throw refuse('店铺名称不得超过30个字符')
    if (!text('longitude') || !text('latitude')) throw refuse('未获取到店铺经纬度信息，请重新选择店铺详细地址')

    const form = {
      ...(pick<UsedCarStoreForm>(...requiredFields.map(([field]) => field), 'logoPic', 'longitude', 'latitude') as Omit<
        UsedCarStoreForm,
        'id'
      >),
      cityName: cityOf(text('areaName')),
      phone: user.phone,
      ownerId: user.id,
      state: 2 as const,
      reason: '',
    }
    const store = existing ? Object.assign(existing, form) : db(stores).add(form)
    schedule.after(REVIEW_DELAY, () => {
      if (store.businessName.includes('拒绝'))
        return Object.assign(store, { state: 3, reason: '店铺名称与营业执照不一致，请核对后重新提交' })
      store.state = 1
      for (const car of db(cars).list({ userId: user.id })) car.businessId = store.id
      // Reservations need an employee who receives the buyer.
      if (!db(employees).find({ storeId: store.id }))
        db(employees).add({ storeId: store.id, userId: user.id, userName: user.nickName, phone: user.phone })
    })
    return ok(null, '提交成功')
  })

  api.put('/car/business', 'user', ({ user, text, pick }) => {
    const store = db(stores).need(text('id'), '店铺不存在', { ownerId: user.id })
    checkName(text('businessName'))
    Object.assign(store, pick<Store>('businessName', 'logoPic'))
    return ok(null, '编辑成功')
  })

  api.post('/car/business/user/list', 'user', ({ user, text, ...page }) => {
    const storeId = workplaceOf(db, user)
    const staff = db(employees).list((one) => one.storeId === storeId && one.userName.includes(text('userName')))
    return rows(staff, page, ({ id, userId, userName, phone }): UsedCarStoreStaff => ({ id, userId: userId || -id, userName, phone }))
  })
}
