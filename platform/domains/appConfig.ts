import type { CarouselEntry } from '@/api/home'
import { demoPictures } from '../demoPictures'
import type { Platform } from '../platform'
import { table } from '../records'
import { ok } from '../replies'

interface CarouselItem extends CarouselEntry {
  id: number
}

export const carousel = table<CarouselItem>('carousel', () =>
  [
    '/pages/productList/index?categoryId=10000',
    '/pages/productList/index?categoryId=120000',
    '/pages/shop/product?shopId=2',
    '/pages/productList/index?tag=new',
    '/pages/classify/index',
  ].map((linkUrl, index) => ({ carouselImages: demoPictures.banners[index]!, linkUrl, isTarbarPage: 0 })),
)

/** What the platform tells every app: versions and the home page's carousel. */
export function appConfig({ api, db }: Platform) {
  api.get('/allocation/config', 'anyone', () => ok({ androidVersion: '0.1.0', iosVersion: '0.1.0', androidDownloadUrl: '' }))
  api.get('/allocation/config/indexCarousel', 'anyone', () => ok(db(carousel).list()))
}
