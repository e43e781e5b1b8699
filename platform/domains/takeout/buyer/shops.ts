import type { Platform } from '../../../platform'
import { largePicturePath } from '../../../demoPictures'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import type { DetailRow } from '../../localShops/goodsConsole'
import { isOpen, listSlots } from '../../localShops/hours'
import { addressOf, kilometres, readPlace, readKeywords, sortShops, travelTimes } from '../../localShops/nearby'
import type { LocalSku } from '../../localShops/records'
import { scoresOf } from '../../localShops/reviews'
import { ensureTown } from '../../localShops/towns'
import { isFollowing, rememberPlace } from '../../localShops/visits'
import { toYuan } from '../../money/cents'
import { takeout } from '../family'
import { kindsIn, pictureOf, platformCategories } from '../records/categories'
import { deliveryFee, parcelTo, deliveryRadiusOf } from '../records/deliveries'
import { readInsert } from '../records/medicines'
import { shopCategories, shopProps, takeoutGoods, type TakeoutGoods } from '../records/goods'
import { takeoutShops, type TakeoutShop } from '../records/shops'

/** The end of the app's price slider, which means "this much or more". */
const SLIDER_END = 100
const SHOWN_GOODS = 4

/** A quarter of an hour in the kitchen, then by bicycle through the town. */
const deliveryMinutes = (km: number) => 15 + Math.ceil((km * 1.3 * 60) / 15)

type Shown = Record<'score' | 'monthSalesCount' | 'avg', number>

/** The specifications to choose from, with only those values that the goods come in. */
function toSkuTree({ db }: Platform, { skuList }: Pick<TakeoutGoods, 'skuList'>) {
  const used = new Set(skuList.flatMap(({ properties }) => properties.split(';')))
  const props = new Set([...used].map((value) => parseInt(value)))
  return db(shopProps)
    .list(({ id }) => props.has(id))
    .map(({ id, propName, values }) => ({
      id,
      name: propName,
      children: values
        .filter(({ valueId }) => used.has(`${id}:${valueId}`))
        .map(({ valueId, propValue }) => ({ id: valueId, name: propValue })),
    }))
    .filter(({ children }) => children.length)
}

const toSku =
  ({ id: prodId, prodName, pic }: TakeoutGoods) =>
  (sku: LocalSku) => ({ ...sku, pic: sku.pic || pic, prodId, prodName })

const toListedGoods = (platform: Platform, goods: TakeoutGoods) => {
  const { id, prodName, pic, price, oriPrice, soldNum, medicineType, skuList } = goods
  return {
    id,
    prodName,
    pic,
    price,
    oriPrice,
    soldNum,
    medicineType,
    skuList: skuList.map(toSku(goods)),
    skuTree: toSkuTree(platform, goods),
  }
}

const toTeaser = ({ id, prodName, pic, price, oriPrice, soldNum, medicineType }: TakeoutGoods) => ({
  id,
  prodName,
  pic,
  price,
  oriPrice,
  soldNum,
  medicineType,
})

/** A medicine's description, as its merchant has written it. */
function readInstructions({ content }: TakeoutGoods): DetailRow[] {
  try {
    const rows: unknown = JSON.parse(content || '[]')
    return Array.isArray(rows) ? rows.map((row) => Object(row) as DetailRow) : []
  } catch {
    return []
  }
}

/** How buyers find shops and goods. */
export function serveTakeoutShops(platform: Platform) {
  const { api, db, schedule } = platform
  const needShop = (id: string) => db(takeoutShops).need(id, '店铺不存在', { isAuditing: 2 })

  const toCategory = ({ id, name, picture }: { id: number; name: string; picture: string }) => ({
    id,
    categoryId: String(id),
    categoryName: name,
    image: pictureOf(picture),
  })

  api.get('/takeout/product/category/:parentId', 'anyone', ({ number }) => {
    if (!number('parentId')) return ok(platformCategories.map(toCategory))
    return ok((platformCategories.find(({ id }) => id === number('parentId'))?.children ?? []).map(toCategory))
  })

  api.post('/takeout/product/category/list', 'anyone', ({ text }) =>
    ok(
      platformCategories
        .flatMap(({ children }) => children)
        .filter(({ name }) => text('categoryName') && [...text('categoryName')].some((sign) => name.includes(sign)))
        .map(toCategory),
    ),
  )

  function matchesFilters({ text, number, list }: Call, { kind, transTypes }: TakeoutShop, { avg }: Shown) {
    const [from = 0, to = 0] = list('avg').map(Number)
    const isInPrice = !to || (avg >= from && (to >= SLIDER_END || avg <= to))
    const requestedType = ([1, 2, 3] as const).find((type) => number(`trans${type}`) === 1)
    return (
      isInPrice &&
      (!requestedType || transTypes.includes(requestedType)) &&
      (!text('categoryId') || kindsIn(number('categoryId')).includes(kind))
    )
  }

  api.post('/takeout/product/listV2/:pageNum/:pageSize', 'anyone', (call) => {
    const { text, number, pageNum, pageSize } = call
    const place = readPlace(call)
    const { hasKeywords, matches } = readKeywords(call)
    /** The app then shows the first goods of each shop, so they decide the order. */
    const showsGoods = hasKeywords && number('type') === 2
    const radius = parseFloat(text('dis')) || 5
    if (place) ensureTown(platform, takeout, place)
    const wanted = number('categoryId')
    /** Category 5 includes its subcategories 51 and 52. */
    const categoryRank = ({ categoryId }: TakeoutGoods) => Number(!!wanted && [categoryId, Math.floor(categoryId / 10)].includes(wanted))

    const found = db(takeoutShops)
      .list({ isAuditing: 2 })
      .flatMap((shop) => {
        const km = place ? kilometres(shop, place) : 0
        // Outside its delivery range, a shop only offers pickup.
        if (km > (number('trans3') === 1 ? radius : Math.min(radius, deliveryRadiusOf(platform, shop)))) return []
        const goods = db(takeoutGoods).list({ shopId: shop.id, status: 1 })
        const matching = hasKeywords ? goods.filter(({ prodName }) => matches(prodName)) : []
        if (hasKeywords && !matching.length && !matches(shop.businessName)) return []
        const shown = takeout.showShop(platform, shop, place) as Shown
        if (!matchesFilters(call, shop, shown)) return []
        const best = (
          matching.length ? matching : [...goods].sort((a, b) => categoryRank(b) - categoryRank(a) || b.soldNum - a.soldNum)
        ).slice(0, SHOWN_GOODS)
        if (!best.length) return []
        const { price, soldNum } = showsGoods ? best[0]! : { price: shown.avg, soldNum: shown.monthSalesCount }
        return [{ shop, km, shown, price, soldNum, prods: best.map(toTeaser) }]
      })

    type Found = (typeof found)[number]
    /** Open shops first, then restaurants before pharmacies, then by distance and score. */
    const byDefault = (a: Found, b: Found) =>
      Number(isOpen(b.shop, schedule.now())) - Number(isOpen(a.shop, schedule.now())) ||
      a.shop.businessType.localeCompare(b.shop.businessType) ||
      a.km - a.shown.score - (b.km - b.shown.score)
    const toRow = ({ shop, km, shown, prods }: Found) => ({
      id: shop.id,
      ...shown,
      isOpen: isOpen(shop, schedule.now()),
      ...(place && { deliveryMinutes: deliveryMinutes(km) }),
      prods,
    })
    return ok(
      sortShops(found, call, byDefault)
        .slice((pageNum - 1) * pageSize, pageNum * pageSize)
        .map(toRow),
    )
  })

  api.post('/takeout/business', 'anyone', (call) => {
    const shop = needShop(call.text('id'))
    const place = readPlace(call)
    if (call.user && place) rememberPlace(platform, takeout, call.user.id, shop.id, place)
    const km = place ? kilometres(shop, place) : 0
    return ok({
      id: shop.id,
      ...takeout.showShop(platform, shop, place),
      ...scoresOf(platform, takeout, shop.id),
      longitude: shop.longitude,
      latitude: shop.latitude,
      background: shop.background,
      address: addressOf(shop),
      phone: shop.phone,
      workTime: shop.workTime || '00:00-24:00',
      isOpen: isOpen(shop, schedule.now()),
      cert: shop.foodLicense || shop.licenseImageId,
      imgFront: shop.imgFront,
      imgLobby: shop.imgLobby,
      favor: isFollowing(platform, takeout, call.user?.id, shop.id),
      ...travelTimes(km),
    })
  })

  api.post('/takeout/product/list', 'anyone', ({ text, number }) => {
    const shop = needShop(text('shopId'))
    const typed = text('keywords').toLowerCase()
    const goods = db(takeoutGoods).list({ shopId: shop.id, status: 1 })
    const categories = db(shopCategories).list({ shopId: number('shopId'), status: 4 })
    return ok(
      categories
        .sort((a, b) => a.sort - b.sort)
        .map(({ id, name }) => ({
          id,
          name,
          data: goods
            .filter((one) => Number(one.shopCategoryIds) === id && one.prodName.toLowerCase().includes(typed))
            .map((one) => toListedGoods(platform, one)),
        })),
    )
  })

  api.get('/takeout/product/:prodId', 'anyone', ({ text }) => {
    const goods = db(takeoutGoods).need(text('prodId'), '商品不存在或已下架', { status: 1 })
    const { shopId, details, indicationTags, insert = readInsert([...details, ...readInstructions(goods)]) } = goods
    const rows = details.map(({ title, description }) => ({ title, description }))
    return ok({
      ...toListedGoods(platform, goods),
      pic: largePicturePath(goods.pic),
      shopId,
      content: JSON.stringify(rows),
      ...insert,
      ...(goods.medicineType && { indicationTags: JSON.stringify(indicationTags ?? []) }),
    })
  })

  api.post('/takeout/search/bp/hot/:shopId', 'anyone', ({ number }) => {
    const goods = db(takeoutGoods).list({ shopId: number('shopId'), status: 1 })
    const best = goods.sort((a, b) => b.soldNum - a.soldNum).slice(0, 8)
    return ok(best.map(({ id, prodName }) => ({ id, keywords: prodName.replace(/[（ ].*$/, '') })))
  })

  const DELIVERY_NOTICE = 45

  /** Delivery slots if the request names a place, otherwise pickup slots. */
  function slotsFor(shop: TakeoutShop, call: Pick<Call, 'text' | 'number'>) {
    const place = readPlace(call)
    const days = listSlots(shop, schedule.now(), place ? DELIVERY_NOTICE : 15).map(({ name, slots }) => ({ name, data: slots }))
    if (!place) return days
    if (isOpen(shop, schedule.now())) {
      if (days[0]?.name === '今天') days[0].data.unshift('立即配送')
      else days.unshift({ name: '今天', data: ['立即配送'] })
    }
    const fee = toYuan(deliveryFee(platform, shop, parcelTo(shop, place)))
    return days.map((day) => ({ ...day, fee: day.data.map(() => fee) }))
  }

  api.post('/takeout/business/time/area', 'anyone', (call) => ok(slotsFor(needShop(call.text('shopId')), call)))

  // For several shops at once. The app requests this path with a double slash.
  api.post('/takeout//business/time/area/v2', 'anyone', ({ body }) => {
    if (!Array.isArray(body)) throw refuse('请选择店铺')
    return ok(
      body.map((entry) => {
        const sent = Object(entry) as Record<string, unknown>
        const text = (field: string) => String(sent[field] ?? '')
        return slotsFor(needShop(text('shopId')), { text, number: (field) => Number(text(field)) || 0 })
      }),
    )
  })
}
