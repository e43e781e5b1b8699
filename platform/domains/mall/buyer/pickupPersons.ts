import type { PickupPerson } from '@/api/warehouse'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { statusOf } from '../lifecycle/orderLife'
import { toPickupReceiver } from '../lifecycle/addresses'
import { orders } from '../records/orders'
import { pickupPersons, type PickupRecord } from '../records/stores'

const phonePattern = /^((\+|00)86)?1[3-9]\d{9}$|^852\d{8}$|^853\d{8}$|^(886|0)9\d{8}$/

/** The people who may pick up a user's warehouse goods. */
export function servePickupPersons({ api, db }: Platform) {
  const listOf = (userId: number) => db(pickupPersons).list({ userId })

  const toPerson = ({ isDefault, ...person }: PickupRecord): PickupPerson => ({ ...person, isDefault: isDefault ? '1' : '0' })

  function readForm({ text }: Call) {
    const form = { userName: text('userName'), phone: text('phone'), ...(text('noCard') && { noCard: text('noCard') }) }
    if (!form.userName) throw refuse('提货人不能为空')
    if (!phonePattern.test(form.phone)) throw refuse('请填写正确的手机号')
    return form
  }

  function keepOneDefault(userId: number, chosen?: PickupRecord) {
    const all = listOf(userId)
    const newDefault = chosen?.isDefault ? chosen : (all.find((one) => one.isDefault) ?? all[0])
    for (const person of all) person.isDefault = person === newDefault
  }

  api.post('/warehouse/pickup/list', 'user', ({ user }) => {
    const rows = listOf(user.id).map(toPerson)
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })

  api.post('/warehouse/pickup/add', 'user', (call) => {
    const person = db(pickupPersons).add({
      noCard: '+86',
      ...readForm(call),
      userId: call.user.id,
      isDefault: call.text('isDefault') === '1',
    })
    keepOneDefault(call.user.id, person)
    return ok(null, '新增成功')
  })

  api.post('/warehouse/pickup/update', 'user', (call) => {
    const person = db(pickupPersons).need(call.text('id'), '提货人不存在', { userId: call.user.id })
    Object.assign(person, readForm(call), { isDefault: call.text('isDefault') === '1' })
    keepOneDefault(call.user.id, person)
    return ok(null, '修改成功')
  })

  api.delete('/warehouse/pickup/:id', 'user', ({ user, text }) => {
    db(pickupPersons).remove(db(pickupPersons).need(text('id'), '提货人不存在', { userId: user.id }).id)
    keepOneDefault(user.id)
    return ok(null, '删除成功')
  })

  api.post('/warehouse/order/update', 'user', ({ user, text, body }) => {
    const order = db(orders).need(text('orderId'), '订单不存在', { kind: 'warehouse', userId: user.id })
    if (![6, 1, 2].includes(statusOf(order))) throw refuse('商品已提货，不能修改提货人')
    const { receiverInfoDto } = Object(body) as { receiverInfoDto?: { pickupId?: number } }
    if (!receiverInfoDto?.pickupId) throw refuse('请选择提货人')
    order.receiver = toPickupReceiver({ db }, user.id, receiverInfoDto.pickupId)
    return ok(null, '修改成功')
  })
}
