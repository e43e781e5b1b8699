/** Requests the first content of the home tab while the app is still starting, so that the page opens with it. */
import { listProducts } from '@/api/goods'
import { listIndexCarousel } from '@/api/home'
import { fetchFirstPictures, firstPage, startsAtHome } from './firstGoods'

/** How long the page waits for this content, in milliseconds. After that it opens with placeholders. */
const MAX_WAIT = 300

/** A request that can be sent in advance. The first call of `take` gets its reply; later calls send a new request. */
function createPrefetch<Reply>(request: () => Promise<Reply>, fetchPictures: (reply: Reply) => void) {
  let reply: Promise<Reply> | undefined
  return {
    /** Also loads the pictures of the first screen, before the page is rendered. */
    async send() {
      reply = request()
      try {
        fetchPictures(await reply)
      } catch {
        // The caller of `take` handles the failure.
      }
    },
    take() {
      const sent = reply ?? request()
      reply = undefined
      return sent
    },
  }
}

export const firstGoods = createPrefetch(() => listProducts(...firstPage), fetchFirstPictures)
export const firstCarousel = createPrefetch(listIndexCarousel, ({ data: [first] }) => {
  if (first) new Image().src = first.carouselImages
})

let contentReady: Promise<unknown> | undefined

/** Resolves when the page can open with its first goods, or has waited long enough. Undefined if they were not requested. */
export const waitForHomeContent = () => contentReady

export function prefetchHome() {
  if (!startsAtHome()) return
  const goods = firstGoods.send()
  void firstCarousel.send()
  contentReady = Promise.race([goods, new Promise((resolve) => setTimeout(resolve, MAX_WAIT))])
}
