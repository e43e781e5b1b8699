/** A sample shop with goods, for streamers who have not chosen any of their own yet. */
import type { ShowcaseBusiness, ShowcaseGoods } from '@/api/showcase'
import { liveWindow } from '@/components/shopWindow/windowKinds'
import { logoImage } from '@/core/pictures'
import { toast } from '@/kit/feedback'

export const sampleShop: ShowcaseBusiness = {
  storePic: logoImage,
  storeName: '示例店铺',
  exp: 92,
  monthSaleNum: 12000,
  prodExp: '4.8高',
  transExp: '4.7高',
  servExp: '4.9高',
  corCount: 36,
  saleNum: 5200,
  ratio: 15,
}

export const sampleGoods: ShowcaseGoods[] = ['示例商品 纯棉短袖T恤', '示例商品 便携保温杯'].map((prodName, at) => ({
  id: at + 1,
  prodName,
  pic: logoImage,
  price: 59 + at * 20,
  liveRatio: 15,
  monthSalesCount: 9999,
  positiveRating: 98,
  shopName: sampleShop.storeName,
  showcase: false,
}))

/** Links to the page where real goods can be chosen. */
export const chooseGoodsLink = { text: '去选品', to: `${liveWindow.folder}detail` }

export const showSampleNotice = () => toast('这是示例内容，请到直播选品列表挑选商品')
