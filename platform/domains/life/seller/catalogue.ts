import type { LifeStoreProduct } from '@/api/lifeStoreGoods'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { formatTime } from '../../../times'
import { serveCategoryConsole } from '../../localShops/categories'
import { goodsConsole, readDetailRows, toDetailRows } from '../../localShops/goodsConsole'
import { skuIdOf } from '../../localShops/records'
import { serveSpecificationConsole } from '../../localShops/specifications'
import { toCents } from '../../money/cents'
import { serviceTexts } from '../lifecycle/serviceTexts'
import { currentServe, isDone } from '../lifecycle/ticketLife'
import { life } from '../family'
import { platformCategories } from '../records/catalogue'
import { bookingTemplates } from '../records/hours'
import { lifeOrders } from '../records/orders'
import { lifeCategories, lifeProps, lifeServices, servicePromises, type LifeService } from '../records/services'

const role = 'lifeSeller'
const MAX_STOCK = 1_000_000_000

function readWholeNumber(call: Call, field: string, message: string): number {
  const number = Number(call.text(field))
  if (!Number.isInteger(number) || number < 1 || number > MAX_STOCK) throw refuse(message)
  return number
}

/** A merchant's services, and the categories of the menu. */
export function serveLifeCatalogue(platform: Platform) {
  const { storeApi, db, schedule } = platform
  serveSpecificationConsole(platform, { family: life, specifications: lifeProps, role, base: '/city-store' })
  serveCategoryConsole(platform, {
    table: lifeCategories,
    role,
    base: '/city-store/shopProdCategory',
    isUsed: (categoryId) => !!db(lifeServices).find({ shopCategoryIds: categoryId }),
  })

  const toProd = (service: LifeService): LifeStoreProduct => {
    const { id, details: _, notes, createdAt, skuList, ...fields } = service
    return {
      ...fields,
      prodId: id,
      createTime: formatTime(createdAt),
      // Sales reduce only the stock of the SKU.
      totalStocks: skuList[0]!.actualStocks,
      skuList: skuList.map((sku) => ({ ...sku, skuId: sku.id, prodName: service.prodName, stocks: sku.actualStocks, earlyWarningNum: 1 })),
      qmProdDetailsDescriptionList: toDetailRows(service),
      buyDescriptionDTOList: notes,
      ...serviceTexts(platform, service),
    }
  }

  const { needGoods: needService, review } = goodsConsole(platform, { table: lifeServices, role, base: '/city-store', show: toProd })

  function readForm(call: Call, id: number): Omit<LifeService, 'id' | 'shopId' | 'status' | 'soldNum' | 'createdAt'> {
    const { shopId, text, number, body } = call
    const sent = Object(body) as Record<string, unknown>
    const prodName = text('prodName')
    if (!prodName || prodName.length > 30) throw refuse('商品名称长度在1-30个字符之间')
    const imgs = text('imgs') || text('pic')
    const [pic] = imgs.split(',')
    if (!pic) throw refuse('请至少上传一张商品主图')
    if (!platformCategories.some((category) => category.id === number('categoryId'))) throw refuse('请选择商品分类')
    const category = db(lifeCategories).need(text('shopCategoryIds'), '请选择商品店内分类', { shopId, status: 4 })
    const serviceType = number('serviceType')
    if (serviceType !== 1 && serviceType !== 2) throw refuse('请选择商品服务类型')
    const price = toCents(text('price')) / 100
    if (!(price > 0)) throw refuse('请输入商品价格')
    const template = db(bookingTemplates).need(text('storeAppointmentId'), '请设置商品预约时间', { shopId })
    const stock = readWholeNumber(call, 'totalStocks', '请输入正确的商品库存')
    const [sku] = (Array.isArray(sent.skuList) ? sent.skuList : []).map((entry) => Object(entry) as Record<string, unknown>)
    return {
      prodName,
      pic,
      imgs,
      categoryId: number('categoryId'),
      shopCategoryIds: category.id,
      serviceType,
      price,
      oriPrice: undefined,
      totalStocks: stock,
      validDay: readWholeNumber(call, 'validDay', '请输入商品使用有效期'),
      storeAppointmentId: template.id,
      employeeNum: readWholeNumber(call, 'employeeNum', '请设置正确的服务所需人数'),
      prodGuarantee: text('prodGuarantee'),
      brief: text('brief'),
      details: readDetailRows(sent.qmProdDetailsDescriptionList),
      notes: readDetailRows(sent.buyDescriptionDTOList),
      // A service has one specification.
      skuList: [
        {
          id: skuIdOf(id, 0),
          properties: String(sku?.properties ?? ''),
          skuName: String(sku?.skuName ?? '') || '默认',
          price,
          pic,
          actualStocks: stock,
        },
      ],
    }
  }

  storeApi.post('/city-store/prod', role, (call) => {
    const service = db(lifeServices).add({
      ...readForm(call, 0),
      shopId: call.shopId,
      status: 3,
      soldNum: 0,
      createdAt: schedule.now(),
    })
    // The SKU's id contains the service's, which is known only now.
    service.skuList[0]!.id = skuIdOf(service.id, 0)
    review(service)
    return ok({ prodId: service.id }, '提交成功')
  })

  storeApi.put('/city-store/prod', role, (call) => {
    const service = needService(call)
    // Taking a service off sale, or out of the review, does not edit it.
    if (call.number('status') === 0 && service.status !== 0) {
      service.status = 0
      return ok(null, '操作成功')
    }
    Object.assign(service, readForm(call, service.id))
    review(service)
    return ok(null, '提交成功')
  })

  storeApi.post('/city-store/prod/:prodId', role, (call) => {
    const { id, status } = needService(call)
    if (status === 1) throw refuse('请先下架商品')
    const hasUnusedTickets = db(lifeOrders)
      .list({ shopId: call.shopId })
      .some(({ pay, lines, tickets }) => {
        const lineIds = lines.filter(({ goodsId }) => goodsId === id).map((line) => line.id)
        return (
          lineIds.length &&
          (pay === 'open' ||
            tickets.some((ticket) => lineIds.includes(ticket.lineId) && !isDone(ticket) && currentServe(ticket)?.step !== 'paid'))
        )
      })
    if (hasUnusedTickets) throw refuse('还有顾客未使用的券，暂时不能删除')
    db(lifeServices).remove(id)
    return ok(null, '删除成功')
  })

  storeApi.get('/city-store/prodCategory/list', role, (call) =>
    rows(platformCategories.slice(1), call, ({ id, name }) => ({ categoryId: id, categoryName: name })),
  )

  storeApi.get('/city-store/business/merchantServices', role, () => ok(servicePromises))
}
