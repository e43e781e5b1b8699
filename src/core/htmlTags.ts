/** An element found in an HTML text. Positions are character offsets in that text. */
export interface HtmlElement {
  /** In upper case. */
  tagName: string
  /** Offset of the start tag. */
  startIndex: number
  /** The whole start tag. */
  tagContent: string
  /** Offset just after the element. */
  endIndex: number
  outerHTML: string
  innerHTML: string
  attributes: Record<string, string>
  id?: string
  className?: string[]
}

type OpenElement = Pick<HtmlElement, 'tagName' | 'startIndex' | 'tagContent'>

const tagPattern = /<(\/?)([\w-]+)[^>]*>/g
/** An attribute name with a double-quoted, single-quoted or unquoted value. Attributes without a value are skipped. */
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
 * Finds the elements of an HTML text by tag, id and class, to get the pictures and videos out of a description. It only pairs
 * tags: an element without an end tag lasts until its parent ends.
 */
export class HtmlTagIndex {
  /** In the order in which they were closed. An element without an end tag comes after its parent. */
  readonly _elements: HtmlElement[] = []
  readonly _tagElements = new Map<string, HtmlElement[]>()
  /** If several elements share an id, the last one is kept. */
  readonly _idElements = new Map<string, HtmlElement>()

  private readonly html: string

  constructor(html?: string | null) {
    this.html = html ?? ''
    const open: OpenElement[] = []
    // There is no tag after the last ">". Searching there would be slow in a text full of "<".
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

  /** Replaces entities with their characters. */
  static decode(text?: string | null): string {
    return (text ?? '')
      .replace(/&(?:(quot|apos|lt|gt|amp|nbsp);|#(\d+);?)/g, (_, name: string | undefined, code: string) =>
        name ? namedEntities[name]! : String.fromCharCode(Number(code)),
      )
      .replaceAll('\u00a0', ' ')
  }
}
