import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { ok, refuse, rows } from '../../../replies'
import { reviewConsole } from '../../localShops/reviews'
import { takeout } from '../family'
import { deliveryTemplates, type DeliveryRule, type DeliveryTemplate } from '../records/deliveries'
import { takeoutGoods } from '../records/goods'
import { takeoutShops } from '../records/shops'

const role = 'takeoutSeller'

const readAmount = (value: unknown, name: string) => {
  const number = Number(value ?? 0)
  if (!Number.isFinite(number) || number < 0) throw refuse(`请正确填写${name}`)
  return number
}

function readRules(sent: unknown, templateId: number): DeliveryRule[] {
  const list = (Array.isArray(sent) ? sent : []).map((rule) => Object(rule) as Record<string, unknown>)
  return list
    .filter(({ isDel }) => Number(isDel) !== 1)
    .map((rule, index) => ({
      id: templateId * 1000 + index,
      storeDeliveryId: templateId,
      distanceMin: readAmount(rule.distanceMin, '配送距离'),
      distanceMax: readAmount(rule.distanceMax, '配送距离'),
      weightMin: readAmount(rule.weightMin, '重量'),
      weightMax: readAmount(rule.weightMax, '重量'),
      deliveryFee: readAmount(rule.deliveryFee, '配送费'),
    }))
}

/** A shop's delivery fee templates and reviews. */
export function serveDeliveryFeesAndReviews(platform: Platform) {
  const { storeApi, db } = platform
  const base = '/wmstore/takeout/storeDelivery'
  const need = (shopId: number, id: string) => db(deliveryTemplates).need(id, '运费模板不存在', { shopId })

  storeApi.get(`${base}/list`, role, (call) => rows(db(deliveryTemplates).list({ shopId: call.shopId }), { ...call, pageSize: 1000 }))

  // The console reads the record itself, not a reply with `data`.
  storeApi.get(`${base}/:id`, role, ({ shopId, text }) => need(shopId, text('id')))

  storeApi.post(`${base}/addOrUpdate`, role, ({ shopId, text, body }) => {
    const id = text('id')
    const existing = id ? need(shopId, id) : undefined
    if (existing && text('isDel') === '1') {
      const isUsed =
        db(takeoutShops).get(shopId)?.delivertyId === existing.id ||
        db(takeoutGoods).find((goods) => goods.shopId === shopId && isSameId(goods.storeDeliveryId, existing.id))
      if (isUsed) throw refuse('该模板正在使用，不能删除')
      db(deliveryTemplates).remove(existing.id)
      return ok(null, '删除成功')
    }
    const name = text('name')
    const distanceMax = readAmount(text('distanceMax'), '最远配送')
    if (!name || !distanceMax) throw refuse('内容未填写完整')
    const { storeDeliveryRulesList: sent } = Object(body) as { storeDeliveryRulesList?: unknown }
    const rules = readRules(sent, 0)
    const template: DeliveryTemplate =
      existing ?? db(deliveryTemplates).add({ shopId, name, distanceMax, isUse: 0, storeDeliveryRulesList: [] })
    Object.assign(template, { name, distanceMax, storeDeliveryRulesList: rules.length ? readRules(sent, template.id) : [] })
    return ok(null, '保存成功')
  })

  storeApi.post(`${base}/isUse`, role, ({ shopId, text, number }) => {
    const template = need(shopId, text('id'))
    for (const other of db(deliveryTemplates).list({ shopId })) other.isUse = 0
    template.isUse = number('isUse') === 1 ? 1 : 0
    return ok(null, '设置成功')
  })

  const comments = '/wmstore/takeout/comm'
  const reviewsOf = (shopId: number) => reviewConsole(platform, takeout, shopId)
  for (const path of ['list', 'appendList'])
    storeApi.get(`${comments}/${path}`, role, (call) => {
      const { list, show } = reviewsOf(call.shopId)
      return rows(list(path === 'list' ? call.number('type') : 2), call, show)
    })

  storeApi.get(`${comments}/commStatistics`, role, ({ shopId }) => ok(reviewsOf(shopId).stats()))

  storeApi.post(`${comments}/reply`, role, ({ shopId, text }) => {
    reviewsOf(shopId).reply(text('prodCommId'), text('replyContent'))
    return ok(null, '回复成功')
  })

  storeApi.post(`${comments}/appendReply`, role, ({ shopId, text }) => {
    reviewsOf(shopId).replyToFollowUp(text('prodCommId'), text('replyContent'))
    return ok(null, '回复成功')
  })
}
