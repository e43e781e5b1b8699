/** A picture of a shop's own page. */
export interface ShopPicture {
  url: string
  /** The goods to which it leads; empty when it leads nowhere. */
  prodId?: string | number
}

function parse(text: string): ShopPicture | [] {
  try {
    return JSON.parse(text) ?? []
  } catch {
    return [] // One damaged picture does not take the others away.
  }
}

/** They come as JSON texts, joined with "^^^". */
export const readShopPictures = (joined: string | null | undefined): ShopPicture[] => (joined ? joined.split('^^^').flatMap(parse) : [])
