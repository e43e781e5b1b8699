import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import { scheduleReview } from '../../localShops/applications'
import { readPlace } from '../../localShops/nearby'
import { deliveryTemplates, demoRules } from '../records/deliveries'
import { takeoutShops, type TakeoutShop } from '../records/shops'

/** Fields of an application that can later be changed in the settings. */
const settings = [
  'businessName', 'licenseCAddress', 'address', 'moq', 'delivertyId', 'logoPic', 'background',
  'phone', 'bankAccountName', 'bankName', 'bankCAccount', 'bankAccountPermit', 'storeOwer', 'storeOwerCard', 'workTime',
] as const // prettier-ignore
const papers = ['licenseImageId', 'foodLicense', 'licenseBusinessScope', 'licenseLegalIdcardImageId', 'licenseLegalIdcardImage2Id'] as const

/** Shop applications, settings, and the login to the merchant's console. */
export function serveTakeoutSellerAccount(platform: Platform) {
  const { storeApi, db, tokens } = platform

  // Applicants have no seller's token yet, so these requests take the user's.
  storeApi.get('/wmstore/takeout/business/list', 'user', ({ user }) => {
    const rows = db(takeoutShops).list({ ownerId: user.id })
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })

  storeApi.post('/wmstore/takeout/business', 'user', (call) => {
    const { user, text, pick } = call
    const own = db(takeoutShops).list({ ownerId: user.id })
    if (own.some(({ isAuditing }) => isAuditing !== 3)) throw refuse('您已经提交过开店申请')
    if (!text('businessName') || !['1', '2'].includes(text('businessType'))) throw refuse('请填写完整的店铺信息')
    const isPharmacy = text('businessType') === '2'
    const place = readPlace(call)
    if (!place) throw refuse('请选择店铺的详细地址')
    const shop = db(takeoutShops).add({
      ...(pick<TakeoutShop>(...settings, ...papers) as TakeoutShop),
      ...place,
      ownerId: user.id,
      businessType: text('businessType'),
      kind: isPharmacy ? 'pharmacy' : 'rice',
      logoPic: user.avatar,
      isAuditing: 1,
      moq: 0,
      delivertyId: 0,
      transTypes: [2, 3],
    })
    scheduleReview(platform, shop, openShop)
    return ok(null, '提交成功')
  })

  /** Gives a new shop a delivery fee template, so that it can deliver from the start. */
  function openShop(shop: TakeoutShop) {
    const template = db(deliveryTemplates).add({
      shopId: shop.id,
      name: '按距离收费',
      distanceMax: 6,
      isUse: 1,
      storeDeliveryRulesList: [],
    })
    template.storeDeliveryRulesList = demoRules(template.id)
    shop.delivertyId = template.id
  }

  storeApi.post('/wmstore/takeout/login', 'anyone', ({ text }) => {
    const login = tokens.find(text('token'))
    if (login?.role !== 'user') throw refuse('请先登录')
    const shop = db(takeoutShops).list({ ownerId: login.userId, isAuditing: 2 }).at(-1)
    if (!shop) throw refuse('您还没有通过审核的外卖店铺')
    return ok({ access_token: tokens.issue('takeoutSeller', login.userId, shop.id), QmBusiness: shop })
  })

  storeApi.get('/wmstore/takeout/business/:id', 'takeoutSeller', ({ shopId, text }) =>
    ok(db(takeoutShops).need(text('id'), '店铺不存在', { id: shopId })),
  )

  storeApi.put('/wmstore/takeout/business', 'takeoutSeller', (call) => {
    const { shopId, text, pick } = call
    const shop = db(takeoutShops).need(text('id'), '店铺不存在', { id: shopId })
    const changed = pick<TakeoutShop>(...settings)
    if (!text('businessName')) throw refuse('店铺名称不能为空')
    if (!(Number(changed.moq || 0) >= 0)) throw refuse('起送价不得小于0')
    const templateId = Number(changed.delivertyId) || 0
    if (templateId) db(deliveryTemplates).need(templateId, '运费模板不存在', { shopId })
    Object.assign(shop, changed, readPlace(call), { moq: Number(changed.moq || 0), delivertyId: templateId })
    return ok(null, '保存成功')
  })
}
