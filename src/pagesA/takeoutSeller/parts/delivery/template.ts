import { getTakeoutSellerDeliveryTemplate, type DeliveryRule, type DeliveryTemplate } from '@/api/takeoutSeller'
import { multiplyDecimal } from '@/core/money'
import { needReply, type Id } from '@/core/request'

export async function readTemplate(id: Id): Promise<DeliveryTemplate> {
  const template = await needReply<DeliveryTemplate & { code?: number; msg?: string }>(getTakeoutSellerDeliveryTemplate(id))
  return { ...template, storeDeliveryRulesList: template.storeDeliveryRulesList ?? [] }
}

export const nameTemplate = async (id: Id) => (await readTemplate(id)).name

export const newRule = (): DeliveryRule => ({
  storeDeliveryId: null,
  distanceMin: null,
  distanceMax: null,
  weightMin: null,
  weightMax: null,
  deliveryFee: null,
})

/** The template as it is sent to have one of its bands deleted. */
export const markRule = (template: DeliveryTemplate, { id }: DeliveryRule): DeliveryTemplate => ({
  ...template,
  storeDeliveryRulesList: template.storeDeliveryRulesList.map((rule) => (rule.id === id ? { ...rule, isDel: 1 } : rule)),
})

/** The template once that has been done. */
export const dropRule = (template: DeliveryTemplate, { id }: DeliveryRule): DeliveryTemplate => ({
  ...template,
  storeDeliveryRulesList: template.storeDeliveryRulesList.filter((rule) => rule.id !== id),
})

const isWhole = (typed: unknown) => /^(0|[1-9]\d*)$/.test(String(typed))

/** Every distance up to the farthest needs a fee. Bands may overlap. */
export function findTemplateFault({ name, distanceMax, storeDeliveryRulesList: rules }: DeliveryTemplate): string | undefined {
  if (!name || !distanceMax || Number.isNaN(Number(distanceMax)) || !rules.length) return '内容未填写完整'
  const bands = [...rules].sort((a, b) => Number(a.distanceMin) - Number(b.distanceMin))
  for (const band of bands) {
    if (!isWhole(band.distanceMin) || !isWhole(band.distanceMax)) return '配送距离必须为非负整数'
    if (Number(band.distanceMin) >= Number(band.distanceMax)) return '起始距离要小于结束距离'
  }
  let reach = 0
  let hasGap = false
  for (const band of bands) {
    hasGap ||= Number(band.distanceMin) > reach
    reach = Math.max(reach, Number(band.distanceMax))
  }
  const farthest = multiplyDecimal(distanceMax, 1000)
  if (Number(bands[0]!.distanceMin) || reach < farthest) return '请补全配送距离设置'
  if (reach > farthest) return '距离设置不得超过最远配送距离'
  return hasGap ? '请补全配送距离设置' : undefined
}
