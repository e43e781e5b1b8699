/*
 * Serves a shop owner's path from application to console: apply, wait for the review, edit the
 * settings, log in. `readForm` checks the input for both applying and editing, and `toStore`
 * shapes the records sent back. The state in `isAuditing` decides what is allowed: 1 blocks edits,
 * 2 permits login, and 3 lets the owner apply again or resubmit by saving.
 */
import type { LifeStoreRecord } from '@/api/lifeStores'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { scheduleReview } from '../../localShops/applications'
import { readPlace } from '../../localShops/nearby'
import { openingHours } from '../records/hours'
import { lifeShops, type LifeShop, type ServiceLocation } from '../records/shops'

/** The fields that the owner can edit. The settings page sends the whole record, so others are ignored. */
const fields = [
  'businessName', 'phone', 'brief', 'licenseImageId', 'cert', 'provinceName', 'provinceId', 'cityName', 'cityId', 'areaName', 'areaId',
  'street', 'address', 'storeOwer', 'storeOwerCard', 'licenseLegalIdcardImageId', 'licenseLegalIdcardImage2Id',
  'bankName', 'bankAccountName', 'bankCAccount', 'bankAccountPermit',
] as const // prettier-ignore

/** In this API 0 means a refused application, and the logo is also called `businessPic`. */
const toStore = ({ logoPic, isAuditing, ...shop }: LifeShop): LifeStoreRecord => ({
  ...shop,
  logoPic,
  businessPic: logoPic,
  isAuditing: isAuditing === 3 ? 0 : (isAuditing as 1 | 2),
})

/**
 * Without `before` the form is a new application and must contain a place. With it, a missing
 * place is accepted and the shop keeps its stored position. `serviceType` is checked and added
 * separately because it is not in `fields`.
 */
function readForm(call: Call, before?: LifeShop) {
  const { text, number, pick } = call
  if (!text('businessName')) throw refuse('店铺名称不能为空')
  const serviceType = number('serviceType')
  if (![1, 2, 3].includes(serviceType)) throw refuse('店铺类型不能为空')
  if (!text('address')) throw refuse('详细地址不能为空')
  const place = readPlace(call)
  if (!place && !before) throw refuse('请选择店铺的详细地址')
  return { ...pick<LifeShop>(...fields), ...place, serviceType: serviceType as ServiceLocation }
}

/** Shop applications, settings, and the login to the merchant's console. */
export function serveLifeSellerAccount(platform: Platform) {
  const { lifeAdmin, db, tokens } = platform
  const ownShops = (ownerId: number) => db(lifeShops).list({ ownerId })

  lifeAdmin.get('/city-store/business/list', 'user', ({ user }) => {
    const rows = ownShops(user.id).map(toStore)
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })

  lifeAdmin.post('/city-store/business', 'user', (call) => {
    const { user } = call
    // Compares the stored state, where refused is 3, not the 0 that `toStore` sends. A pending or
    // approved shop blocks another application, while refused ones do not.
    if (ownShops(user.id).some(({ isAuditing }) => isAuditing !== 3)) throw refuse('您已经提交过开店申请')
    const shop = db(lifeShops).add({
      ...(readForm(call) as LifeShop),
      ownerId: user.id,
      businessType: '1',
      logoPic: user.avatar,
      isAuditing: 1,
    })
    // The hours share the shop's id, so the shop has to be added first. Empty rules mean closed on
    // every day.
    db(openingHours).add({ id: shop.id, rules: [] })
    scheduleReview(platform, shop)
    return ok(null, '提交成功')
  })

  lifeAdmin.put('/city-store/business', 'user', (call) => {
    const shop = db(lifeShops).need(call.text('id'), '店铺不存在', { ownerId: call.user.id })
    // Checked before anything is written, so the details under review cannot change.
    if (shop.isAuditing === 1) throw refuse('申请正在审核中，请耐心等待')
    // `Object()` turns a null or missing body into an empty object, which can be destructured
    // without an error.
    const { businessPic } = Object(call.body) as { businessPic?: unknown }
    // `readForm` runs before anything is assigned, so a rejected form leaves the shop unchanged.
    // An absent `businessPic` keeps the logo, and a value that is not a string clears it.
    Object.assign(shop, readForm(call, shop), businessPic !== undefined && { logoPic: typeof businessPic === 'string' ? businessPic : '' })
    // An open shop saves its settings; a refused application is reviewed again.
    if (shop.isAuditing === 3) scheduleReview(platform, shop)
    return ok(null, '保存成功')
  })

  lifeAdmin.post('/city-store/login', 'user', ({ user }) => {
    // Only approved shops can log in, and the last one listed wins. Its id goes into the token.
    const shop = db(lifeShops).list({ ownerId: user.id, isAuditing: 2 }).at(-1)
    if (!shop) throw refuse('您还没有通过审核的生活服务店铺')
    return ok({ access_token: tokens.issue('lifeSeller', user.id, shop.id), QmBusiness: toStore(shop) })
  })
}
