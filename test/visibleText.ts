/** What a user can see, as far as that is known without stylesheets: the top page and everything on top of it. */

const hiddenTags = new Set(['SCRIPT', 'STYLE', 'TEMPLATE', 'NOSCRIPT', 'HEAD'])
const inlineTags = new Set(['SPAN', 'A', 'B', 'I', 'EM', 'STRONG', 'SMALL', 'SUB', 'SUP', 'DEL', 'S', 'U', 'FONT', 'LABEL', 'IMG', 'SVG'])

/** Pages below the top are inert. */
function isHidden(element: Element): boolean {
  const style = (element as HTMLElement).style as CSSStyleDeclaration | undefined
  return (
    hiddenTags.has(element.tagName) ||
    element.hasAttribute('inert') ||
    element.hasAttribute('hidden') ||
    element.classList.contains('only-heard') ||
    style?.display === 'none' ||
    style?.visibility === 'hidden'
  )
}

export const isVisible = (element: Element) => {
  for (let at: Element | null = element; at; at = at.parentElement) if (isHidden(at)) return false
  return element.isConnected
}

const isField = (element: Element): element is HTMLInputElement | HTMLTextAreaElement =>
  element.tagName === 'INPUT' || element.tagName === 'TEXTAREA'

/** A field shows its value, else its placeholder. */
const fieldText = (field: HTMLInputElement | HTMLTextAreaElement) =>
  ['checkbox', 'radio', 'file', 'hidden'].includes(field.type)
    ? ''
    : (field.type === 'password' ? field.value.replace(/./g, '•') : field.value) || field.placeholder

function collect(element: Element): string {
  if (isHidden(element)) return ''
  if (isField(element)) return `\n${fieldText(element)}\n`
  if (element.tagName === 'BR') return '\n'
  let text = ''
  for (const node of element.childNodes) {
    if (node.nodeType === 3) text += node.textContent!.replace(/\s+/g, ' ')
    else if (node.nodeType === 1) text += collect(node as Element)
  }
  return inlineTags.has(element.tagName.toUpperCase()) ? text : `\n${text}\n`
}

const normaliseText = (text: string) =>
  text
    .replace(/[^\S\n]+/g, ' ')
    .replace(/ ?\n[\s]*/g, '\n')
    .trim()

/** The visible text, each block on a line of its own. */
export const visibleText = (element: Element = document.body) => normaliseText(collect(element))

const nameAttributes = ['aria-label', 'alt', 'title', 'placeholder']
const nameOf = (element: Element) => nameAttributes.map((name) => element.getAttribute(name)).find(Boolean)

/** Vue stores the listeners of an element under this symbol. */
function listensToTaps(element: Element): boolean {
  const key = Object.getOwnPropertySymbols(element).find(({ description }) => description === '_vei')
  const listeners = key ? (element as unknown as Record<symbol, object>)[key]! : {}
  return Object.keys(listeners).some((name) => /^on(Click|Touch|Pointer)/.test(name))
}

/** Buttons that do nothing, because nothing listens to them. */
export function deadButtons(): string[] {
  const hasListener = (button: HTMLButtonElement) => {
    // A form handles its own submit buttons.
    if (button.type === 'submit' && button.form) return true
    for (let at: Element | null = button; at; at = at.matches('article, li') ? null : at.parentElement) if (listensToTaps(at)) return true
    return false
  }
  const buttons = [...document.querySelectorAll('button')].filter((button) => isVisible(button) && !button.disabled)
  return buttons.filter((button) => !hasListener(button)).map((button) => nameOf(button) ?? (visibleText(button) || button.outerHTML))
}

const canBeTapped = (element: Element) => {
  for (let at: Element | null = element; at && !at.classList.contains('page-layer'); at = at.parentElement)
    if (at.matches('button, a, label, input, textarea, [role=button]') || listensToTaps(at)) return true
  return false
}

const dialogs = '[role=dialog], .van-popup, .kit-overlay'

const named = nameAttributes.map((name) => `[${name}]`).join()

/** The innermost elements with exactly this text or accessible name, or else those that contain the text. */
function findByText(text: string): Element[] {
  const wanted = normaliseText(text)
  const exact: Element[] = []
  const partial: Element[] = []
  const visit = (element: Element) => {
    if (isHidden(element)) return
    const shown = visibleText(element)
    if (shown === wanted || nameOf(element) === wanted) exact.push(element)
    else if (shown.includes(wanted)) partial.push(element)
    else if (!element.querySelector(named)) return
    for (const child of element.children) visit(child)
  }
  for (const child of document.body.children) visit(child)
  const found = exact.length ? exact : partial
  return found.filter((element) => !found.some((other) => other !== element && element.contains(other)))
}

/** How many levels up from an element a text is found. */
function distanceTo(element: Element, text: string): number {
  let steps = 0
  for (let at: Element | null = element; at; at = at.parentElement, steps += 1) if (visibleText(at).includes(text)) return steps
  return Infinity
}

/**
 * The element that a user means by a text: in an open dialog rather than on the page below, something that can be tapped rather
 * than a heading, and, with several rows, the one that also shows `near`.
 */
export function findTarget(text: string, near?: string): Element | undefined {
  const topDialog = [...document.querySelectorAll(dialogs)].filter(isVisible).at(-1)
  const rank = (element: Element) => (topDialog?.contains(element) ? 0 : 2) + (canBeTapped(element) ? 0 : 1)
  const found = findByText(text).map((element) => ({
    element,
    rank: rank(element),
    distance: near ? distanceTo(element, normaliseText(near)) : 0,
  }))
  return found.sort((a, b) => a.distance - b.distance || a.rank - b.rank)[0]?.element
}

const fields = 'input, textarea, select, [contenteditable]'

/** The field with this placeholder or accessible name, or else the one next to this label. */
export function findField(label: string): HTMLInputElement | undefined {
  const visible = ([...document.querySelectorAll(fields)] as HTMLInputElement[]).filter(isVisible)
  const byName = visible.findLast((field) => nameOf(field) === label) ?? visible.findLast((field) => nameOf(field)?.includes(label))
  if (byName) return byName
  for (let at: Element | null | undefined = findTarget(label); at && at !== document.body; at = at.parentElement) {
    const field = visible.find((other) => at!.contains(other))
    if (field) return field
  }
  return undefined
}
