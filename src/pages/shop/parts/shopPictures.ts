/** A picture of a shop's introduction. */
export interface ShopPicture {
  url: string
  /** The goods that it links to; empty if there are none. */
  prodId?: string | number
}

function parse(text: string): ShopPicture | [] {
  try {
    return JSON.parse(text) ?? []
  } catch {
    return [] // One damaged picture must not hide the others.
  }
}

/** The pictures come as JSON texts, joined with "^^^". */
export const readShopPictures = (joined: string | null | undefined): ShopPicture[] => (joined ? joined.split('^^^').flatMap(parse) : [])
