import { splitPictures } from '@/core/pictures'

/** Customers write of the shop, of its goods, or of both. */
export interface Said {
  content?: string
  /** Addresses joined with ",". */
  pics?: string | null
  skuContent?: string
  skuPics?: string | string[]
}

export const wordsOf = ({ content, skuContent }: Said) => [...new Set([content, skuContent])].filter(Boolean).join('\n')

export const picturesOf = ({ pics, skuPics = [] }: Said) => [...new Set([pics, skuPics].flat().flatMap(splitPictures))]
