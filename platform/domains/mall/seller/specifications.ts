import type { ProdProp, ProdPropValue } from '@/api/storeGoods'
import type { Platform } from '../../../platform'
import { isSameId, type TableDefinition } from '../../../records'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import type { Role } from '../../../tokens'
import type { ShopSpecification } from '../records/shopSettings'
import type { StoreConsole } from './consoles'

interface SpecificationOptions {
  specifications: TableDefinition<ShopSpecification>
  role: Role
  /** Path prefix of its endpoints, such as "/store/goods". */
  base: string
  /** The HTTP method with which the console deletes. */
  deleteMethod: 'post' | 'delete'
  /** Finds a product of the shop that uses one of these values. */
  findProductUsing: (shopId: number, matches: (specificationId: number, valueId: number) => boolean) => { prodName: string } | undefined
}

const toProp = ({ id, values, ...specification }: ShopSpecification): ProdProp => ({
  remarkName: '',
  parentCategoryId: '',
  prodCategoryIds: '',
  ...specification,
  isColor: 0,
  propId: id,
  propType: 1,
  rule: null,
  prodPropValueList: values,
  propValues: values.map(({ propValue }) => propValue).join('、'),
})

/** The id of a value is the id of its specification × 1000 + a running number. */
const VALUES_PER_SPECIFICATION = 1000

/** A shop's catalogue of specifications, which all of its goods may use. */
export function serveSpecifications(
  { storeApi, db }: Platform,
  { specifications, role, base, deleteMethod, findProductUsing }: SpecificationOptions,
) {
  const path = `${base}/prodProp`
  const specificationsOf = (shopId: number) =>
    db(specifications)
      .list({ shopId })
      .sort((a, b) => a.sort - b.sort || a.id - b.id)
  const need = (shopId: number, id: string) => db(specifications).need(id, '规格不存在', { shopId })

  /** Refuses to delete what goods still use. */
  function refuseIfUsed(shopId: number, isDeleted: (specificationId: number, valueId: number) => boolean) {
    const user = findProductUsing(shopId, isDeleted)
    if (user) throw refuse(`商品“${user.prodName}”正在使用该规格，不能删除`)
  }

  function readForm({ body, text, number }: Call, known?: ShopSpecification) {
    const propName = text('propName')
    const sort = number('sort')
    if (!propName || propName.length > 100) throw refuse('请输入1-100个字符的规格名称')
    if (!Number.isInteger(sort) || sort < 0) throw refuse('规格排序必须为不小于0的整数')
    const { prodPropValueList: sent } = Object(body) as Partial<ProdProp>
    const list: Partial<ProdPropValue>[] = Array.isArray(sent) ? sent : []
    const texts = list.map(({ propValue }) => String(propValue ?? '').trim())
    if (texts.some((value) => !value || value.length > 100)) throw refuse('请填写正确的规格值且长度不能超过100')
    if (new Set(texts).size < texts.length) throw refuse('规格值重复')
    const isKnown = (valueId: unknown) => known?.values.some((value) => isSameId(value.valueId, valueId))
    return { propName, sort, list, texts, isKnown }
  }

  const toValues = (id: number, known: ShopSpecification['values'], { list, texts, isKnown }: ReturnType<typeof readForm>) => {
    let last = Math.max(id * VALUES_PER_SPECIFICATION, ...known.map(({ valueId }) => valueId))
    return list.map(({ valueId, pic = '', sort = '' }, at) => ({
      valueId: isKnown(valueId) ? Number(valueId) : ++last,
      propValue: texts[at]!,
      pic,
      sort,
    }))
  }

  // Some pages send no page size: they get the whole list.
  storeApi.get(`${path}/list`, role, (call) =>
    rows(specificationsOf(call.shopId), call.text('pageSize') ? call : { ...call, pageSize: 1000 }, toProp),
  )

  storeApi.get(`${path}/:propId`, role, ({ shopId, text }) => ok(toProp(need(shopId, text('propId')))))

  storeApi.post(path, role, (call) => {
    const { shopId, text } = call
    const form = readForm(call)
    if (db(specifications).find({ shopId, propName: form.propName })) throw refuse('规格名称已存在')
    const added = db(specifications).add({
      shopId,
      propName: form.propName,
      sort: form.sort,
      remarkName: text('remarkName'),
      parentCategoryId: text('parentCategoryId'),
      prodCategoryIds: text('prodCategoryIds'),
      values: [],
    })
    added.values = toValues(added.id, [], form)
    return ok(null, '新增成功')
  })

  storeApi.put(path, role, (call) => {
    const { shopId, text } = call
    const known = need(shopId, text('propId'))
    const form = readForm(call, known)
    const values = toValues(known.id, known.values, form)
    const kept = new Set(values.map(({ valueId }) => valueId))
    refuseIfUsed(shopId, (id, valueId) => id === known.id && !kept.has(valueId))
    Object.assign(known, { propName: form.propName, sort: form.sort, values })
    return ok(null, '修改成功')
  })

  storeApi[deleteMethod](`${path}/:propIds`, role, ({ shopId, list }) => {
    const deletedIds = list('propIds').map((id) => need(shopId, id).id)
    refuseIfUsed(shopId, (id) => deletedIds.includes(id))
    for (const id of deletedIds) db(specifications).remove(id)
    return ok(null, '删除成功')
  })

  storeApi[deleteMethod](`${base}/prodPropValue/:valueId`, role, ({ shopId, number }) => {
    const valueId = number('valueId')
    const found = specificationsOf(shopId).find(({ values }) => values.some((value) => value.valueId === valueId))
    if (!found) throw refuse('规格值不存在')
    refuseIfUsed(shopId, (id, value) => id === found.id && value === valueId)
    found.values = found.values.filter((value) => value.valueId !== valueId)
    return ok(null, '删除成功')
  })
}

export const serveSellerSpecifications = (platform: Platform, { goods, prefix, role, specifications }: StoreConsole) =>
  serveSpecifications(platform, {
    specifications,
    role,
    base: `${prefix}/goods`,
    deleteMethod: 'post',
    findProductUsing: (shopId, matches) =>
      platform
        .db(goods)
        .find(
          (product) =>
            product.shopId === shopId &&
            product.skuTree.some(({ id, children }) => children.some((value) => matches(Number(id), Number(value.id)))),
        ),
  })
