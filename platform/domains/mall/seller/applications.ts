/*
 * Takes applications for mall stores, agents and cloud warehouses, and plays the operator who
 * decides on them. Each submission is validated, stored as in review and settled by a scheduled
 * callback after `REVIEW_DELAY`, with `isRefused` judging the name. The stored record carries the
 * state between the two, so the query endpoints show the outcome once the callback has run. The
 * status codes differ: 2 means approved for shops and warehouses but in review for agents.
 */
import type { StoreApplication, StoreApplicationForm } from '@/api/shops'
import type { WarehouseApplication, WarehouseApplyItem } from '@/api/warehouse'
import { demoPictures } from '../../../demoPictures'
import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { ok, refuse, warn } from '../../../replies'
import { formatTime } from '../../../times'
import { categories, shops } from '../records/goods'
import { shopApplications, type ShopApplication } from '../records/shopSettings'
import { dealers, warehouseApplicationRecords, warehouseStores, type WarehouseApplicationRecord } from '../records/stores'

/** The operator decides on an application after this time, and refuses it if the name contains "拒绝". */
const REVIEW_DELAY = 6_000
/**
 * It tests the shop's name, the agent's own name or the warehouse's name, depending on the
 * application.
 */
const isRefused = (name: string) => name.includes('拒绝')
const REASON = '名称与证件信息不一致，请核对后重新提交'

/**
 * Accepts 15 digits, or 18 characters of which only the last may be an X in either case.
 */
const idPattern = /^(\d{15}|\d{18}|\d{17}[Xx])$/

/**
 * The ids come from the positions, so 旗舰店 is 3. Reordering the names would change the meaning of
 * each stored `storeType`.
 */
const storeTypes = ['自营店', '专营店', '旗舰店'].map((gradeName, at) => ({ id: at + 1, gradeName }))
const industries = ['零售业', '批发业', '餐饮业', '制造业', '居民服务业', '文化体育业'].map((industry, at) => ({ id: at + 1, industry }))

/**
 * These names drive both the copying of the form and the check for missing fields, so a field
 * added here becomes required unless `optional` lists it too.
 */
const formNames = [
  'businessTypeId', 'storeOwer', 'storeOwerCard', 'phone', 'licenseLegalIdcardImageId', 'licenseLegalIdcardImage2Id', 'licenseImageId', 'businessName',
  'storeType', 'businessNature', 'licenseBusinessScope', 'licenseCAddress', 'provinceId', 'cityId', 'areaId', 'regionId', 'licenseAddress',
  'bankName', 'bankAccountName', 'bankCAccount', 'bankAccountPermit',
] as const // prettier-ignore
/** Optional fields, though companies have to fill in the last two. */
const optional: string[] = ['businessNature', 'areaId', 'licenseImageId', 'bankAccountPermit']

/** Applications for a mall store. */
export function serveStoreApplications({ api, db, schedule }: Platform) {
  const topCategories = () =>
    db(categories)
      .list({ parentId: 0 })
      .map(({ id, categoryName }) => ({ id, categoryName }))
  api.get('/business/type/get', 'anyone', () => ok(storeTypes))
  api.post('/business/get/storeIndustry', 'anyone', () => ok(industries))
  api.post('/business/get/storeRange', 'anyone', () => ok(topCategories()))

  // With several shops, the last one in table order counts; without a shop the result is
  // undefined.
  const ownShop = (ownerId: number) => db(shops).list({ ownerId }).at(-1)

  // `status` 0: the user has not applied.
  api.get('/business/businessInfo', 'user', ({ user }) => {
    const shop = ownShop(user.id)
    const application = shop && db(shopApplications).get(shop.id)
    // A shop without a stored application is also reported as not applied.
    if (!shop || !application) return { ...ok(null), status: 0 }
    return {
      ...ok<StoreApplication>({ ...application.form, id: shop.id, isAuditing: shop.isAuditing, reason: application.reason }),
      status: 1,
    }
  })

  api.post('/business/add', 'user', ({ user, text }) => {
    const earlier = ownShop(user.id)
    // Only a refused shop, state 3, may apply again. State 2 already owns a shop and state 1 is
    // still waiting. `Number` lets the comparison work for text and numbers alike.
    if (earlier && Number(earlier.isAuditing) !== 3)
      throw refuse(Number(earlier.isAuditing) === 2 ? '您已拥有店铺' : '店铺正在审核中，请耐心等待')
    const form = Object.fromEntries(formNames.map((name) => [name, text(name)])) as unknown as StoreApplicationForm
    // Each type except '1' counts as a company. Type '2' without `licenseImageId` is refused,
    // while type '1' may leave it out.
    const isCompany = text('businessTypeId') !== '1'
    if (
      formNames.some(
        (name) => !form[name] && (!optional.includes(name) || (isCompany && /^(licenseImageId|bankAccountPermit)$/.test(name))),
      )
    )
      throw refuse('请填写完整的开店信息')
    if (!idPattern.test(form.storeOwerCard)) throw refuse('身份证号格式不正确')
    const { businessName } = form
    // The applicant's own refused shop is left out of the comparison, so a new attempt can keep
    // its name.
    if (db(shops).find((shop) => shop.businessName === businessName && shop !== earlier)) throw refuse('店铺名称已被使用')

    const record = {
      ownerId: user.id,
      businessName,
      storeType: text('storeType') as '1' | '2' | '3',
      isAuditing: 1 as const,
      licenseImageId: form.licenseImageId,
    }
    // A new attempt overwrites the refused shop in place and keeps its id, which
    // `shopApplications` uses as its key. Only a first application adds a shop with the default
    // pictures and counters.
    const shop = earlier
      ? Object.assign(earlier, record)
      : db(shops).add({
          ...record,
          storeBannerId: demoPictures.shops[31]!,
          earlierFans: 0,
          carouselPic: '',
          hotPic: '',
        })
    const application: ShopApplication = db(shopApplications).add({ id: shop.id, form, reason: '' })
    // The callback changes the very objects used above. It judges the name captured at submission
    // and writes a reason only on refusal; otherwise the reason stays empty.
    schedule.after(REVIEW_DELAY, () => {
      shop.isAuditing = isRefused(businessName) ? 3 : 2
      if (isRefused(businessName)) application.reason = REASON
    })
    return ok(null, '提交成功')
  })
}

/** Applications to become an agent. Status: 1 approved, 2 in review, 0 refused, 999 never applied. */
export function serveDealerApplications({ api, db, schedule }: Platform) {
  api.get('/dealer/getDealer', 'user', ({ user }) => ok(db(dealers).get(user.id) ?? { status: 999 }))

  api.post('/dealer/apply', 'user', ({ user, text }) => {
    const earlier = db(dealers).get(user.id)
    // Status 0 is the only one that lets an earlier applicant through.
    if (earlier && earlier.status !== 0) throw refuse(earlier.status === 1 ? '您已是产品代理' : '申请正在审核中，请耐心等待')
    const [name, cardType, card] = [text('name'), text('cardType'), text('card')]
    if (!name || !cardType || !card || !text('phone')) throw refuse('请填写完整的申请信息')
    // A name containing 不符 produces a warning until pictures of the card are sent along; with
    // them, the same form is accepted.
    if (name.includes('不符') && !text('cardPictures')) throw warn('姓名和身份证号不匹配')
    const dealer = db(dealers).add({ id: user.id, status: 2, name, cardType, card })
    schedule.after(REVIEW_DELAY, () => (dealer.status = isRefused(name) ? 0 : 1))
    return ok(null, '提交成功')
  })
}

/** Applications for cloud warehouses, several at a time. */
export function serveWarehouseApplications({ api, db, schedule }: Platform) {
  api.post('/warehouse/prod/getCateTop', 'anyone', () =>
    ok(
      db(categories)
        .list({ parentId: 0 })
        .map(({ id, categoryName }) => ({ categoryId: id, categoryName })),
    ),
  )

  // The rest of the item is spread first, so the record's own id, state and reason win over fields
  // of the same name. The address leaves as JSON text.
  const toItem = ({ id, item, isAuditing, reason, createdAt }: WarehouseApplicationRecord) => {
    const { addressInfo, ...rest } = item
    return { ...rest, id, address: JSON.stringify(addressInfo), isAuditing, reason, time: formatTime(createdAt) }
  }

  api.post('/warehouse/getApply', 'user', ({ user, text }) => {
    const own = db(warehouseApplicationRecords).list({ userId: user.id }).reverse()
    // The list is reversed, so an id that matches nothing falls back to the user's last
    // application. With 905 and 906 stored, '905' shows the owner details of 905, and an unknown
    // id those of 906. The warehouses listed are the same in both cases.
    const latest = own.find(({ id }) => isSameId(id, text('id'))) ?? own[0]
    return ok(latest ? { ...latest.owner, warehouses: own.map(toItem) } : null)
  })

  // Runs only on approval and passes on the application's id, which keeps the two tables in step.
  // Refused applications leave gaps in the store ids.
  function open({ id, userId, owner, item }: WarehouseApplicationRecord) {
    const { province_name, city_name, area_name, street_name, info } = item.addressInfo
    // Both coordinates must be numbers other than zero. An empty text becomes 0 and leaves the
    // position undefined, and `showWarehouse` then derives it from the address.
    const position =
      Number(item.longitude) && Number(item.latitude) ? { longitude: Number(item.longitude), latitude: Number(item.latitude) } : undefined
    // The first of the comma-separated pictures becomes the store's picture, and the province
    // stands in for an empty city name. For 浙江省, 杭州市 and 西湖区, the info 浙江省杭州市西湖区文苑路66号 is cut to
    // 文苑路66号; an info without that beginning stays whole.
    db(warehouseStores).add({
      id,
      ownerId: userId,
      warehouseName: item.businessName,
      phone: owner.mobile,
      picture: item.storeBannerId.split(',')[0]!,
      city: city_name || province_name,
      district: area_name,
      // An address chosen on the map already begins with its region.
      street: street_name + info.replace(province_name + city_name + area_name, ''),
      position,
    })
  }

  api.post('/warehouse/apply', 'user', ({ user, body, text }) => {
    // `Object` turns a null or missing body into an empty object, so reading `warehouses` cannot
    // throw. Anything but an array becomes an empty list, which is refused below.
    const sent = Object(body) as Partial<WarehouseApplication>
    const list: WarehouseApplyItem[] = Array.isArray(sent.warehouses) ? sent.warehouses : []
    const names = [
      'name',
      'idNumber',
      'mobile',
      'phoneCode',
      'idCard',
      'idCard2',
      'licenseBusinessScope',
      'licenseBusinessScopeName',
    ] as const
    const owner = Object.fromEntries(names.map((name) => [name, text(name)])) as unknown as WarehouseApplicationRecord['owner']
    if (!owner.name || !owner.idNumber || !owner.mobile || !owner.idCard || !owner.idCard2) throw refuse('请填写完整的申请信息')
    const isComplete = (item: WarehouseApplyItem) =>
      item?.businessName &&
      item.area &&
      item.addressInfo?.province_name &&
      item.addressInfo.info &&
      item.ownership &&
      item.storeBannerId &&
      item.images &&
      item.regionId
    // `every` accepts an empty list, hence the separate length check. The whole list is checked
    // before the loop, so one incomplete item keeps all of them from being stored.
    if (!list.length || !list.every(isComplete)) throw refuse('请将必填内容填写完整')
    for (const item of list) {
      const proposal = db(warehouseApplicationRecords).add({
        userId: user.id,
        owner,
        item,
        isAuditing: '1',
        reason: '',
        createdAt: schedule.now(),
      })
      // Each warehouse has its own callback, so one can be refused while others from the same form
      // open. The state is written before the store is added.
      schedule.after(REVIEW_DELAY, () => {
        const refused = isRefused(item.businessName)
        Object.assign(proposal, { isAuditing: refused ? '0' : '2', reason: refused ? REASON : '' })
        if (!refused) open(proposal)
      })
    }
    return ok(null, '提交成功')
  })
}
