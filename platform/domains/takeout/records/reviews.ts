import { table } from '../../../records'
import type { ShopOffer } from '../../localShops/coupons'
import { reviewWriter } from '../../localShops/demoRecords'
import type { Review } from '../../localShops/reviews'
import type { ShopKind } from './categories'
import { takeoutGoods, type TakeoutGoods } from './goods'
import { listDemoShops } from './shops'

/** Texts of reviews, with the stars in front. "*" stands for the goods. */
const texts = {
  food: [
    '5*分量很足，送到还是热的，味道也正，下次还点。',
    '5一直在这家点*，味道稳定，包装也严实。',
    '4*不错，就是高峰期送得慢了一点。',
    '5朋友推荐的*，确实不错，一点没剩。',
    '4味道可以，再多点配菜就更好了。',
    '3*一般般，不如上次。',
    '5老板还送了小菜，*也是一如既往地好。',
    '2等了快一个小时，*再好也打了折扣。',
  ],
  drinks: [
    '5*好喝不腻，冰量刚刚好。',
    '5料给得很足，*这周已经点了三次。',
    '4*味道不错，包装也封得很紧。',
    '3今天的*偏甜，下次选少糖。',
    '5下午来一份*，一下子精神了。',
  ],
  goods: [
    '5*很新鲜，挑得仔细，比自己去买还省事。',
    '5送得快，*包装完好，日期也新。',
    '4*不错，价格也实在。',
    '3*比图片上小一点，别的都好。',
  ],
  medicine: [
    '5半夜急用，*二十多分钟就送到了，药师还打电话叮嘱用法。',
    '5*是正品，日期很新，包装很隐蔽。',
    '4价格比楼下便宜，*常备着放心。',
    '5*效果不错，下次还在这家买。',
  ],
}

const textsOf = (kind: ShopKind): string[] => {
  if (kind === 'pharmacy') return texts.medicine
  if (['milkTea', 'coffee'].includes(kind)) return texts.drinks
  return ['fruit', 'fresh', 'supermarket', 'liquor'].includes(kind) ? texts.goods : texts.food
}

/** Most reviews also rate the first of the shop's goods. */
const praises = ['*性价比很高，推荐。', '*和图片上一样。', '每次都会带上*。', '顺便买了*，也很满意。']
const praise = ({ id: goodsId, prodName, pic }: TakeoutGoods, index: number) => ({
  goodsId,
  score: 5,
  content: praises[index % praises.length]!.replace('*', prodName),
  pics: index % 2 ? [pic] : [],
})

export const takeoutReviews = table<Review>('takeoutReviews', (context) => {
  const write = reviewWriter(context, { thanks: '谢谢支持，期待您再次光临！', later: '又点了一次*，还是一样好。' })
  return listDemoShops(context).flatMap(({ id: shopId, kind }) => {
    const goods = context.db(takeoutGoods).list({ shopId })
    const favourite = goods[0]!
    return textsOf(kind).map((text, index): Review => {
      const bought = goods[(index * 3) % goods.length]!
      const review = write(shopId, index, text, bought)
      if (bought !== favourite) review.goods.push({ ...praise(favourite, index), id: review.id * 100 + 1, likedBy: review.likedBy })
      return { ...review, riderScore: 1 }
    })
  })
})

/** Coupons of the platform, and of each shop. */
export const takeoutOffers = table<ShopOffer>('takeoutOffers', ({ db }) => [
  { shopId: 0, name: '外卖红包', value: 3, fullUsable: 25 },
  { shopId: 0, name: '超值大额红包', value: 8, fullUsable: 60 },
  ...listDemoShops({ db }).flatMap(({ id: shopId, businessName, moq }) => {
    const from = Number(moq) + 10
    return [
      { shopId, name: `${businessName}满减券`, value: 3 + (shopId % 3), fullUsable: from },
      ...(shopId % 2 ? [{ shopId, name: `${businessName}满减券`, value: 10 + (shopId % 3), fullUsable: from * 2 }] : []),
    ]
  }),
])
