/** What the home tab shows first is asked for while the app still starts, so that the page opens with it. */
import { listProducts } from '@/api/goods'
import { listIndexCarousel } from '@/api/home'
import { fetchFirstPictures, firstPage, opensHome } from './firstGoods'

/** Longer than this the page does not wait: it shows its outline then. */
const PATIENCE = 300

/** One request that may be sent ahead: whoever comes first for its reply takes it, the next one asks anew. */
function ahead<Reply>(ask: () => Promise<Reply>, fetchPictures: (reply: Reply) => void) {
  let reply: Promise<Reply> | undefined
  return {
    /** The pictures on the first screen follow at once, before the page stands that shows them. */
    async send() {
      reply = ask()
      try {
        fetchPictures(await reply)
      } catch {
        // Whoever takes the reply deals with a failure.
      }
    },
    take() {
      const sent = reply ?? ask()
      reply = undefined
      return sent
    },
  }
}

export const firstGoods = ahead(() => listProducts(...firstPage), fetchFirstPictures)
export const firstCarousel = ahead(listIndexCarousel, ({ data: [first] }) => {
  if (first) new Image().src = first.carouselImages
})

let isReady: Promise<unknown> | undefined

/** Resolves when the page can open with its first goods, and at once when they were not asked for. */
export const homeReplies = () => isReady

export function askForHome() {
  if (!opensHome()) return
  const goods = firstGoods.send()
  void firstCarousel.send()
  isReady = Promise.race([goods, new Promise((resolve) => setTimeout(resolve, PATIENCE))])
}
