import type { Platform } from '../../platform'
import { goods } from './goods'
import { reviews } from './records'
import { serveReviews } from './reviews'
import { mallShops } from './shops'

/** What the mall sells: goods, shops, reviews and favourites. */
export function catalogue(platform: Platform) {
  goods(platform)
  mallShops(platform)
  serveReviews(platform, '/product', reviews)
}
