/** Reads the pictures and videos of a product record. */
import { HtmlTagIndex } from '@/core/htmlTags'

/** A picture or a video of the description. */
export interface DetailMediaItem {
  type: 'image' | 'video'
  content: string
  /** The video's poster; empty if the description has none. */
  cover: string
}

export const isVideo = (address: string) => address.includes('.mp4')

/** Only the pictures and videos of a seller's description are used. The markup around them is ignored. */
export const readDescription = (html?: string): DetailMediaItem[] =>
  new HtmlTagIndex(html)._elements.flatMap(({ tagName, attributes: { src, poster = '' } }) => {
    if (!src || (tagName !== 'IMG' && tagName !== 'VIDEO')) return []
    return tagName === 'IMG' ? { type: 'image', content: src, cover: '' } : { type: 'video', content: src, cover: poster }
  })
