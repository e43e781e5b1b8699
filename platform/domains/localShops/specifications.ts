import type { ProdProp, ProdPropValue } from '@/api/storeGoods'
import type { Platform } from '../../platform'
import { refuse, ok, rows } from '../../replies'
import type { TableOf } from '../../records'
import type { Call, Routes } from '../../routes'
import type { Role } from '../../tokens'
import type { Family } from './records'

interface SpecificationValue {
  valueId: number
  propValue: string
  pic: string
  sort: number | string
}

/** A choice that the customers of a shop have. All of its goods may use it. */
export interface Specification {
  id: number
  shopId: number
  propName: string
  sort: number
  values: SpecificationValue[]
}

interface Console {
  family: Family
  table: TableOf<Specification>
  routes: Routes
  role: Role
  /** Its addresses begin so: "/wmstore/takeout". */
  base: string
}

const LONGEST_NAME = 100

const toProp = ({ id, values, ...specification }: Specification): ProdProp => ({
  ...specification,
  propId: id,
  propType: 0,
  isColor: 0,
  rule: null,
  remarkName: '',
  parentCategoryId: '',
  prodCategoryIds: '',
  prodPropValueList: values,
  propValues: values.map(({ propValue }) => propValue).join('、'),
})

/** The specifications that a shop keeps in its console. */
export function specificationConsole({ db }: Platform, { family, table, routes, role, base }: Console) {
  const need = (shopId: number, id: string) => db(table).need(id, '规格不存在', { shopId })

  function needUnused(shopId: number, isGone: (propId: number, valueId: number) => boolean) {
    const user = db(family.goods).find(
      (goods) => goods.shopId === shopId && goods.skuList.some(({ properties }) => readProperties(properties).some(([propId, valueId]) => isGone(propId, valueId))),
    )
    if (user) throw refuse(`商品“${user.prodName}”正在使用该规格，不能删除`)
  }

  function readForm({ text, number, body }: Call, known: SpecificationValue[] = []) {
    const propName = text('propName')
    if (!propName || propName.length > LONGEST_NAME) throw refuse('请填写正确的规格名称')
    const { prodPropValueList: sent } = Object(body) as { prodPropValueList?: Partial<ProdPropValue>[] }
    let last = Math.max(0, ...db(table).list().flatMap(({ values }) => values.map(({ valueId }) => valueId)))
    const values = (Array.isArray(sent) ? sent : []).map((value): SpecificationValue => {
      const propValue = String(value.propValue ?? '').trim()
      if (!propValue || propValue.length > LONGEST_NAME) throw refuse('请填写正确的规格值且长度不能超过100')
      const isKnown = known.some(({ valueId }) => valueId === Number(value.valueId))
      return { valueId: isKnown ? Number(value.valueId) : ++last, propValue, pic: String(value.pic ?? ''), sort: value.sort ?? '' }
    })
    return { propName, sort: Math.max(0, Math.floor(number('sort'))), values }
  }

  routes.get(`${base}/prodProp/list`, role, (call) =>
    rows(db(table).list({ shopId: call.shopId }).sort((a, b) => a.sort - b.sort), call, toProp),
  )

  routes.get(`${base}/prodProp/:id`, role, ({ shopId, text }) => ok(toProp(need(shopId, text('id')))))

  routes.post(`${base}/prodProp`, role, (call) => {
    const form = readForm(call)
    if (db(table).find({ shopId: call.shopId, propName: form.propName })) throw refuse('规格名称已存在')
    db(table).add({ ...form, shopId: call.shopId })
    return ok(null, '新增成功')
  })

  routes.put(`${base}/prodProp`, role, (call) => {
    const known = need(call.shopId, call.text('propId'))
    const form = readForm(call, known.values)
    needUnused(call.shopId, (propId, valueId) => propId === known.id && !form.values.some((value) => value.valueId === valueId))
    Object.assign(known, form)
    return ok(null, '保存成功')
  })

  routes.delete(`${base}/prodProp/:ids`, role, ({ shopId, list }) => {
    const gone = list('ids').map((id) => need(shopId, id).id)
    needUnused(shopId, (propId) => gone.includes(propId))
    for (const id of gone) db(table).remove(id)
    return ok(null, '删除成功')
  })

  routes.delete(`${base}/prodPropValue/:valueId`, role, ({ shopId, number }) => {
    const gone = number('valueId')
    const found = db(table).find(({ shopId: owner, values }) => owner === shopId && values.some(({ valueId }) => valueId === gone))
    if (!found) throw refuse('规格值不存在')
    needUnused(shopId, (_propId, valueId) => valueId === gone)
    found.values = found.values.filter(({ valueId }) => valueId !== gone)
    return ok(null, '删除成功')
  })
}

/** "3:12;7:40;" as pairs of ids. */
export const readProperties = (text: string) =>
  text
    .split(';')
    .filter(Boolean)
    .map((part) => part.split(':').map(Number) as [propId: number, valueId: number])
