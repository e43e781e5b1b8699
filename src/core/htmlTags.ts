/** An element of a scanned text. Positions count the text's characters. */
export interface HtmlElement {
  /** In capitals. */
  tagName: string
  /** Where the start tag begins. */
  startIndex: number
  /** The whole start tag. */
  tagContent: string
  /** Just after the element. */
  endIndex: number
  outerHTML: string
  innerHTML: string
  attributes: Record<string, string>
  id?: string
  /** The class names. */
  className?: string[]
}

type OpenElement = Pick<HtmlElement, 'tagName' | 'startIndex' | 'tagContent'>

const tagPattern = /<(\/?)([\w-]+)[^>]*>/g
/** A name, with its value in double quotes, in single quotes or bare. Names without a value are passed over. */
const attributePattern = /([\w-]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|(\S+)))?/g
const namedEntities: Record<string, string> = { quot: '"', apos: "'", lt: '<', gt: '>', amp: '&', nbsp: ' ' }

function readAttributes({ tagName, tagContent }: OpenElement): Record<string, string> {
  const pairs = tagContent.slice(tagName.length + 1, -1).matchAll(attributePattern)
  return Object.fromEntries(
    [...pairs].flatMap(([, name, ...values]) => {
      const value = values.find((text) => text !== undefined)
      return value === undefined ? [] : [[name, HtmlTagIndex.decode(value)]]
    }),
  )
}

/**
 * The elements of an HTML text by tag, id and class, to find the pictures and videos of a description. It pairs
 * tags and knows no more of HTML: an element without an end tag lasts until the one around it ends.
 */
export class HtmlTagIndex {
  /** In the order in which they were closed: an element without an end tag comes after the one around it. */
  readonly _elements: HtmlElement[] = []
  readonly _tagElements = new Map<string, HtmlElement[]>()
  /** Of several elements with one id, the last. */
  readonly _idElements = new Map<string, HtmlElement>()

  private readonly html: string

  constructor(html?: string | null) {
    this.html = html ?? ''
    const open: OpenElement[] = []
    // Text after the last ">" holds no tag; looking for one there would take long in a text full of "<".
    const tags = this.html.slice(0, this.html.lastIndexOf('>') + 1).matchAll(tagPattern)
    for (const { 0: tagContent, 1: slash, 2: name, index } of tags) {
      const tagName = name!.toUpperCase()
      if (!slash) {
        open.push({ tagName, startIndex: index, tagContent })
        continue
      }
      const position = open.findLastIndex((element) => element.tagName === tagName)
      if (position < 0) continue
      const [closed, ...inside] = open.splice(position)
      this.close(closed!, index, index + tagContent.length)
      for (const element of inside.reverse()) this.close(element, index)
    }
    for (const element of open) this.close(element, this.html.length)
  }

  private close(open: OpenElement, innerEnd: number, endIndex = innerEnd) {
    const { tagName, startIndex, tagContent } = open
    const attributes = readAttributes(open)
    const element: HtmlElement = {
      ...open,
      endIndex,
      outerHTML: this.html.slice(startIndex, endIndex),
      innerHTML: this.html.slice(startIndex + tagContent.length, innerEnd),
      attributes,
      ...(attributes.id && { id: attributes.id }),
      ...(attributes.class && { className: attributes.class.match(/\S+/g) ?? [] }),
    }
    this._elements.push(element)
    if (element.id) this._idElements.set(element.id, element)
    const sameTag = this._tagElements.get(tagName)
    if (sameTag) sameTag.push(element)
    else this._tagElements.set(tagName, [element])
  }

  getElementsByTagName(tagName = ''): HtmlElement[] {
    return this._tagElements.get(tagName.toUpperCase()) ?? []
  }

  getElementsByClassName(className: string, tagName?: string): HtmlElement[] {
    const elements = tagName ? this.getElementsByTagName(tagName) : this._elements
    return elements.filter((element) => element.className?.includes(className))
  }

  getElementById(id: string): HtmlElement | undefined {
    return this._idElements.get(id)
  }

  /** Puts characters in the place of their entities. */
  static decode(text?: string | null): string {
    return (text ?? '')
      .replace(/&(?:(quot|apos|lt|gt|amp|nbsp);|#(\d+);?)/g, (_, name: string | undefined, code: string) =>
        name ? namedEntities[name]! : String.fromCharCode(Number(code)),
      )
      .replaceAll('\u00a0', ' ')
  }
}
