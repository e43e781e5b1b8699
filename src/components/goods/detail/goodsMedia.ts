/** The pictures and videos that a goods record names. */
import { HtmlTagIndex } from '@/core/htmlTags'

/** A picture or a video of the description. */
export interface DetailMediaItem {
  type: 'image' | 'video'
  content: string
  /** The video's poster, as far as the description has one. */
  cover: string
}

export const isVideo = (address: string) => address.includes('.mp4')

/** Sellers describe goods with pictures and videos; whatever stands around them is only their frame. */
export const readDescription = (html?: string): DetailMediaItem[] =>
  new HtmlTagIndex(html)._elements.flatMap(({ tagName, attributes: { src, poster = '' } }) => {
    if (!src || (tagName !== 'IMG' && tagName !== 'VIDEO')) return []
    return tagName === 'IMG' ? { type: 'image', content: src, cover: '' } : { type: 'video', content: src, cover: poster }
  })
