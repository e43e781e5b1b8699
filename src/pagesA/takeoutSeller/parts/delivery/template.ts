import { getTakeoutSellerDeliveryTemplate, type DeliveryRule, type DeliveryTemplate } from '@/api/takeoutSeller'
import { multiplyDecimal } from '@/core/money'
import { needReply, type Id } from '@/core/request'

export async function loadTemplate(id: Id): Promise<DeliveryTemplate> {
  const template = await needReply<DeliveryTemplate & { code?: number; msg?: string }>(getTakeoutSellerDeliveryTemplate(id))
  return { ...template, storeDeliveryRulesList: template.storeDeliveryRulesList ?? [] }
}

export const loadTemplateName = async (id: Id) => (await loadTemplate(id)).name

export const newRule = (): DeliveryRule => ({
  storeDeliveryId: null,
  distanceMin: null,
  distanceMax: null,
  weightMin: null,
  weightMax: null,
  deliveryFee: null,
})

/** Returns the template to send for the deletion of one of its bands. */
export const markRuleDeleted = (template: DeliveryTemplate, { id }: DeliveryRule): DeliveryTemplate => ({
  ...template,
  storeDeliveryRulesList: template.storeDeliveryRulesList.map((rule) => (rule.id === id ? { ...rule, isDel: 1 } : rule)),
})

/** Returns the template without the deleted band. */
export const withoutRule = (template: DeliveryTemplate, { id }: DeliveryRule): DeliveryTemplate => ({
  ...template,
  storeDeliveryRulesList: template.storeDeliveryRulesList.filter((rule) => rule.id !== id),
})

const isWholeNumber = (typed: unknown) => /^(0|[1-9]\d*)$/.test(String(typed))

/** Every distance up to the farthest needs a fee. Bands may overlap. */
export function findTemplateError({ name, distanceMax, storeDeliveryRulesList: rules }: DeliveryTemplate): string | undefined {
  if (!name || !distanceMax || Number.isNaN(Number(distanceMax)) || !rules.length) return '内容未填写完整'
  const bands = [...rules].sort((a, b) => Number(a.distanceMin) - Number(b.distanceMin))
  for (const band of bands) {
    if (!isWholeNumber(band.distanceMin) || !isWholeNumber(band.distanceMax)) return '配送距离必须为非负整数'
    if (Number(band.distanceMin) >= Number(band.distanceMax)) return '起始距离要小于结束距离'
  }
  let coveredDistance = 0
  let hasGap = false
  for (const band of bands) {
    hasGap ||= Number(band.distanceMin) > coveredDistance
    coveredDistance = Math.max(coveredDistance, Number(band.distanceMax))
  }
  const farthest = multiplyDecimal(distanceMax, 1000)
  if (Number(bands[0]!.distanceMin) || coveredDistance < farthest) return '请补全配送距离设置'
  if (coveredDistance > farthest) return '距离设置不得超过最远配送距离'
  return hasGap ? '请补全配送距离设置' : undefined
}
