/** The pictures and videos of goods, as texts hold them. */
import { HtmlTagIndex } from '@/core/htmlTags'

export interface Medium {
  type: 'image' | 'video'
  /** Its address. */
  content: string
  /** A video's still picture. */
  cover?: string
}

/** Among addresses, everybody knows a video by these letters. */
const VIDEO = '.mp4'
/** Phones record other kinds too: the letters then come after the address. */
export const asVideo = (address: string) => (address.includes(VIDEO) ? address : `${address}#${VIDEO}`)

/** From addresses joined with ",". */
export const readAddresses = (text: string | null | undefined): Medium[] =>
  (text ?? '')
    .split(',')
    .filter(Boolean)
    .map((content) => ({ type: content.includes(VIDEO) ? 'video' : 'image', content }))

export const joinAddresses = (media: readonly Medium[]) => media.map(({ content }) => content).join(',')

/** From a description, in the order in which they stand there. */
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
/** An address keeps its "&", unless that would be read as an entity. */
const escape = (address = '') => address.replace(/["'<>]|&(?=#?\w+;)/g, (character) => entities[character]!)

/** A description made of pictures and videos. */
export function writeDescription(media: readonly Medium[]): string {
  const items = media.map(({ type, content, cover }) =>
    type === 'video'
      ? `<li type="video"><video src="${escape(content)}" poster="${escape(cover)}" controls width="100%"></li>`
      : `<li type="images"><img src="${escape(content)}" width="100%"></li>`,
  )
  return `<ul>${items.join('')}</ul>`
}

/** The same of pictures alone, as warehouses write it; services have other quotes around the width. */
export const writePictures = (media: readonly Medium[], quote = "'") =>
  `<ul>${media.map(({ content }) => `<li type='images'><img src='${escape(content)}' width=${quote}100%${quote}></li>`).join('')}</ul>`
