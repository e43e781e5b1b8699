import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { takeoutGoods } from '../records/goods'
import { illnesses } from '../records/medicines'
import { medicinePersons, takeoutOrders, type MedicinePerson, type TakeoutOrder } from '../records/orders'

/** The prescription medicines of an order; `flag` tells whether their illnesses have been filled in. */
export function prescriptionOf({ db }: Platform, { lines, prescription }: TakeoutOrder) {
  return lines.flatMap((line) => {
    const goods = db(takeoutGoods).get(line.goodsId)
    if (goods?.medicineType !== '1') return []
    const named = prescription?.illnesses[line.goodsId] ?? []
    return [
      {
        basketId: line.id,
        skuId: line.skuId,
        sku: { pic: line.pic, prodName: line.prodName, skuName: line.skuName },
        product: { id: goods.id, indicationTags: JSON.stringify(goods.indicationTags ?? []) },
        flag: named.length > 0,
      },
    ]
  })
}

const healthFields = [
  'liverFunction',
  'cardiovascularFunction',
  'renalFunction',
  'allergyHistory',
  'geneticFamilyHistory',
  'pregnancy',
  'otherMedicalHistory',
].flatMap((field) => [field, `${field}Tags`, `${field}Text`])

/** Reads the gender and the age from an ID number, which contains the date of birth. */
function readIdCard(idCard: string, now: number) {
  const birth = idCard.length === 15 ? `19${idCard.slice(6, 12)}` : idCard.slice(6, 14)
  const [year, day] = [Number(birth.slice(0, 4)), birth.slice(4)]
  const today = new Date(now).toLocaleDateString('sv-SE').replaceAll('-', '')
  const genderDigit = Number(idCard.length === 15 ? idCard[14] : idCard[16])
  return { gender: genderDigit % 2 ? '男' : '女', age: String(Number(today.slice(0, 4)) - year - (day > today.slice(4) ? 1 : 0)) }
}

/** Prescription data: who takes the medicine, and for which illnesses. */
export function servePrescriptions(platform: Platform) {
  const { api, db, schedule } = platform

  api.post('/takeout/order/disease/update', 'user', ({ user, text, body }) => {
    const number = text('orderNumber')
    const order = db(takeoutOrders).find((one) => one.userId === user.id && [one.orderNumber, one.checkoutNumber].includes(number))
    if (!order) throw refuse('订单不存在')
    if (text('submit') !== '1') return ok(prescriptionOf(platform, order))

    if (order.pay !== 'open') throw refuse('订单已支付或已取消')
    const { receiverInfo } = Object(body) as { receiverInfo?: { medicine_person_id?: unknown; disease?: unknown } }
    const person = db(medicinePersons).need(String(receiverInfo?.medicine_person_id), '请添加用药人', { userId: user.id })
    const sent = (Array.isArray(receiverInfo?.disease) ? receiverInfo.disease : []) as { prodId?: unknown; disease?: unknown }[]
    const readIllnesses = ({ prodId, disease }: (typeof sent)[number]) => {
      const tags = db(takeoutGoods).get(Number(prodId))?.indicationTags ?? []
      return (Array.isArray(disease) ? disease.map(String) : []).filter((name) => tags.includes(name) || illnesses.includes(name))
    }
    order.prescription = {
      personId: person.id,
      illnesses: Object.fromEntries(sent.map((entry) => [Number(entry.prodId), readIllnesses(entry)])),
    }
    return ok(prescriptionOf(platform, order))
  })

  api.post('/takeout/disease', 'anyone', ({ text }) => {
    const typed = text('disease')
    const found = typed ? illnesses.filter((name) => name.includes(typed)) : []
    return ok(found.map((disease) => ({ id: illnesses.indexOf(disease) + 1, disease })))
  })

  api.post('/takeout/medicine/list/:pageNum/:pageSize', 'user', (call) =>
    rows(db(medicinePersons).list({ userId: call.user.id }), call, ({ userId: _, health, ...person }) => ({
      ...health,
      ...person,
      ...readIdCard(person.idCard, schedule.now()),
    })),
  )

  function readForm({ text, number, pick }: Call<'user'>): Omit<MedicinePerson, 'id' | 'userId'> {
    const form = { name: text('name'), idCard: text('idCard').toUpperCase(), phone: text('phone'), relation: number('relation') || 1 }
    if (!form.name) throw refuse('请填写真实姓名')
    if (!/^(\d{15}|\d{17}[\dX])$/.test(form.idCard)) throw refuse('身份证号格式不正确')
    if (!/^1[3-9]\d{9}$/.test(form.phone)) throw refuse('手机号格式不正确')
    return { ...form, health: pick<Record<string, unknown>>(...healthFields) }
  }

  api.post('/takeout/medicine/person/add', 'user', (call) => {
    db(medicinePersons).add({ ...readForm(call), userId: call.user.id })
    return ok(null, '新增成功')
  })

  const needOwn = ({ user, text }: Call<'user'>) => db(medicinePersons).need(text('id'), '用药人不存在', { userId: user.id })

  api.post('/takeout/medicine/person/update', 'user', (call) => {
    Object.assign(needOwn(call), readForm(call))
    return ok(null, '更新成功')
  })

  api.post('/takeout/medicine/person/delete', 'user', (call) => {
    db(medicinePersons).remove(needOwn(call).id)
    return ok(null, '删除成功')
  })
}
