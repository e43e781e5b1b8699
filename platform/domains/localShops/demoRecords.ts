/** Makes the past orders and reviews of the demo shops, for takeout and life services. */
import type { DataContext } from '../../records'
import { sumOf, toCents, type Cents } from '../money/cents'
import { demoUser, isSimulatedAccount, users } from '../people/records'
import type { LocalGoods, LocalOrderRecord, OrderLine } from './records'
import type { Review } from './reviews'

interface PastOrder extends Pick<LocalOrderRecord, 'id' | 'userId' | 'shopId' | 'remark' | 'isReviewed' | 'payWay' | 'paidAt'> {
  /** The first letter of the order number. */
  letter: string
  /** Indexes in the shop's menu, with the quantity. */
  goods: [index: number, num: number][]
  menu: LocalGoods[]
  fees: Cents
}

export function makePastOrder({ letter, goods, menu, ...order }: PastOrder): LocalOrderRecord {
  const { id, paidAt, fees } = order
  const lines = goods.map(([at, num], index): OrderLine => {
    const { id: goodsId, prodName, pic, skuList } = menu[at]!
    const sku = skuList[0]!
    return {
      id: id * 100 + index,
      goodsId,
      skuId: sku.id,
      prodName,
      skuName: sku.skuName,
      pic: sku.pic || pic,
      num,
      price: toCents(sku.price),
      discount: 0,
      refunded: 0,
      returned: 0,
    }
  })
  const number = `${letter}${paidAt}${String(id).padStart(4, '0')}`
  return {
    ...order,
    lines,
    orderNumber: number,
    checkoutNumber: number,
    couponId: 0,
    pay: 'paid',
    paidByApp: sumOf(lines, ({ price, num }) => price * num) + fees,
    refunded: 0,
    signature: '',
    createdAt: paidAt,
  }
}

const DAY = 24 * 3600_000

/** Which of a shop's reviews the demo buyer has written: its index, by shop id. */
const ownReviews: Record<number, number> = { 2: 0, 4: 1, 9: 2, 17: 3 }

/** Returns a function that makes a shop's nth review from a text with the stars in front. "*" stands for the goods. */
export function reviewWriter({ db, schedule }: DataContext, { thanks, later }: Record<'thanks' | 'later', string>) {
  const writers = db(users)
    .list(isSimulatedAccount)
    .map(({ id }) => id)
  return (shopId: number, index: number, text: string, bought: LocalGoods): Review => {
    const id = shopId * 100 + index
    const write = (words: string) => words.replaceAll('*', bought.prodName)
    const content = write(text.slice(1))
    const score = Number(text[0])
    const pics = index % 3 === 0 ? [bought.pic] : []
    const createdAt = schedule.now() - (28 - index * 3) * DAY - shopId * 3600_000
    return {
      id,
      userId: ownReviews[shopId] === index ? demoUser.buyer : writers[(shopId + index * 3) % writers.length]!,
      shopId,
      orderId: 0,
      isAnonymous: index === 4,
      totalScore: score,
      flavorScore: score,
      packageScore: Math.min(5, score + (index % 2)),
      content,
      pics,
      skuName: bought.prodName,
      goods: [{ id: id * 100, goodsId: bought.id, score, content, pics, likedBy: writers.slice(0, (index * 2) % 7) }],
      reply: index % 2 ? '' : thanks,
      likedBy: writers.slice(0, (shopId + index) % 6),
      ...(index === 1 && { followUp: { content: write(later), pics: [], reply: '', createdAt: createdAt + 5 * DAY } }),
      createdAt,
    }
  }
}
