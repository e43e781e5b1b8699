import { splitPictures } from '@/core/pictures'

/** What a customer has written about the shop, its goods, or both. */
export interface ReviewText {
  content?: string
  /** Image addresses joined with ",". */
  pics?: string | null
  skuContent?: string
  skuPics?: string | string[]
}

export const textOf = ({ content, skuContent }: ReviewText) => [...new Set([content, skuContent])].filter(Boolean).join('\n')

export const picturesOf = ({ pics, skuPics = [] }: ReviewText) => [...new Set([pics, skuPics].flat().flatMap(splitPictures))]
