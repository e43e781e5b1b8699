/** The pictures and videos of goods, and the text formats in which they are stored. */
import { HtmlTagIndex } from '@/core/htmlTags'

export interface Medium {
  type: 'image' | 'video'
  /** Its address. */
  content: string
  /** The poster of a video. */
  cover?: string
}

/** An address that contains this text belongs to a video. */
const VIDEO = '.mp4'
/** Phones also record other formats. Their addresses get the text appended. */
export const markAsVideo = (address: string) => (address.includes(VIDEO) ? address : `${address}#${VIDEO}`)

/** Parses addresses joined with ",". */
export const readAddresses = (text: string | null | undefined): Medium[] =>
  (text ?? '')
    .split(',')
    .filter(Boolean)
    .map((content) => ({ type: content.includes(VIDEO) ? 'video' : 'image', content }))

export const joinAddresses = (media: readonly Medium[]) => media.map(({ content }) => content).join(',')

/** Reads the pictures and videos from a description, in their order. */
export function readDescription(html: string | null | undefined): Medium[] {
  const index = new HtmlTagIndex(html)
  return [...index.getElementsByTagName('img'), ...index.getElementsByTagName('video')]
    .filter(({ attributes }) => attributes.src)
    .sort((a, b) => a.startIndex - b.startIndex)
    .map(({ tagName, attributes: { src = '', poster } }) =>
      tagName === 'VIDEO' ? { type: 'video', content: src, cover: poster } : { type: 'image', content: src },
    )
}

const entities: Record<string, string> = { '"': '&quot;', "'": '&#39;', '<': '&lt;', '>': '&gt;', '&': '&amp;' }
/** Escapes an address for an HTML attribute. An "&" stays, unless it would be read as an entity. */
const escape = (address = '') => address.replace(/["'<>]|&(?=#?\w+;)/g, (character) => entities[character]!)

/** Builds a description from pictures and videos. */
export function writeDescription(media: readonly Medium[]): string {
  const items = media.map(({ type, content, cover }) =>
    type === 'video'
      ? `<li type="video"><video src="${escape(content)}" poster="${escape(cover)}" controls width="100%"></li>`
      : `<li type="images"><img src="${escape(content)}" width="100%"></li>`,
  )
  return `<ul>${items.join('')}</ul>`
}

/** The same for pictures only, in the format of warehouses. Services use other quotes around the width. */
export const writePictures = (media: readonly Medium[], quote = "'") =>
  `<ul>${media.map(({ content }) => `<li type='images'><img src='${escape(content)}' width=${quote}100%${quote}></li>`).join('')}</ul>`
