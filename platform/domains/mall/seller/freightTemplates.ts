/*
 * Lets a mall store list, add, change and delete its freight templates. `readForm` validates a
 * whole template for both adding and changing, and hands the fee rows of each shipping method to
 * `readRows`. A template that a product still uses cannot be deleted.
 */
import type { StoreTransport, TransportFeeRow } from '@/api/storeFreight'
import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { products } from '../records/goods'
import { freightTemplates, type FreightTemplate } from '../records/shopSettings'

const fees = ['transWeight', 'transFee', 'transAddWeight', 'transAddFee'] as const

/**
 * Reads the fee rows of a shipping method. If the method is offered, every row must be complete and the first one must be for the
 * whole country.
 */
function readRows(text: string, isOffered: boolean): string {
  let rows: TransportFeeRow[]
  try {
    rows = JSON.parse(text || '[]')
  } catch {
    throw refuse('运费设置不正确')
  }
  // The text of a method that is not offered must still parse, but its rows are not checked and it
  // is kept as sent.
  if (!isOffered) return text
  // An empty fee needs its own test, because `Number('')` is 0 and would pass. A missing fee
  // becomes NaN and fails, while '0' is valid.
  const isComplete = (row: TransportFeeRow) => fees.every((fee) => row?.[fee] !== '' && Number(row?.[fee]) >= 0)
  // An empty list fails too, since it has no first row with `cityId` -1.
  if (!Array.isArray(rows) || Number(rows[0]?.cityId) !== -1 || !rows.every(isComplete)) throw refuse('请填写正确的运费')
  // Rows without a city are dropped only now, so they had to be complete as well.
  return JSON.stringify(rows.filter(({ cityId }) => cityId))
}

/** The freight templates of a mall store. */
export function serveFreightTemplates({ storeApi, db }: Platform) {
  const path = '/store/store/transport'
  const need = ({ shopId, text }: Call) => db(freightTemplates).need(text('id'), '运费模板不存在', { shopId })

  function readForm({ text, number }: Call): StoreTransport {
    const flag = (field: string) => (['1', 'true'].includes(text(field)) ? 1 : 0)
    const transType = number('transType')
    if (!text('transName')) throw refuse('模板名称不能为空')
    if (transType !== 1 && transType !== 2 && transType !== 3) throw refuse('请选择计价方式')
    // The negated comparison also catches NaN, which `< 0` would let through: 'abc' is refused,
    // while an empty text counts as 0.
    if (!(Number(text('freePostage')) >= 0)) throw refuse('请填写正确的包邮金额')
    const form = {
      transMailStatus: flag('transMailStatus'),
      transExpressStatus: flag('transExpressStatus'),
      transEmsStatus: flag('transEmsStatus'),
    } as const
    return {
      ...form,
      transName: text('transName'),
      transType,
      freePostage: text('freePostage'),
      freePostageStatus: flag('freePostageStatus'),
      transTime: text('transTime'),
      transMailInfo: readRows(text('transMailInfo'), !!form.transMailStatus),
      transExpressInfo: readRows(text('transExpressInfo'), !!form.transExpressStatus),
      transEmsInfo: readRows(text('transEmsInfo'), !!form.transEmsStatus),
    }
  }

  storeApi.get(`${path}/list`, 'store', ({ shopId }) => {
    const rows = db(freightTemplates)
      .list({ shopId })
      .map(({ shopId: _, ...template }): StoreTransport => ({ ...template, transExpressInfoVO: JSON.parse(template.transExpressInfo) }))
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })

  storeApi.post(path, 'store', (call) => {
    const { id: _, ...form } = readForm(call)
    db(freightTemplates).add({ ...form, shopId: call.shopId })
    return ok(null, '新增成功')
  })

  storeApi.put(path, 'store', (call) => {
    // The template is looked up first and the form is read completely before anything is assigned,
    // so a refused form leaves the template as it was.
    Object.assign(need(call), readForm(call))
    return ok(null, '修改成功')
  })

  // Unlike the `post` without an id, this one deletes.
  storeApi.post(`${path}/:id`, 'store', (call) => {
    const template: FreightTemplate = need(call)
    // Only a product whose `freightConfig` is 2 blocks the deletion; a template id kept under
    // another setting does not.
    const user = db(products).find(
      ({ shopId, terms }) =>
        shopId === call.shopId && Number(terms?.freightConfig) === 2 && isSameId(terms?.deliveryTemplateId, template.id),
    )
    if (user) throw refuse(`商品“${user.prodName}”正在使用该模板，不能删除`)
    db(freightTemplates).remove(template.id)
    return ok(null, '删除成功')
  })
}
