import createSanitiser from 'dompurify'

const sanitiser = createSanitiser(window)

sanitiser.addHook('afterSanitizeAttributes', (element) => {
  if (element.hasAttribute('href')) {
    element.setAttribute('target', '_blank')
    element.setAttribute('rel', 'noopener noreferrer')
  }
  // Keeps the text from covering the page's own buttons.
  if (element instanceof HTMLElement) for (const name of ['position', 'z-index']) element.style.removeProperty(name)
  // Only muted videos start and resume by themselves. All others need controls.
  if (element instanceof HTMLVideoElement && !(element.autoplay && element.hasAttribute('muted'))) element.controls = true
})

const escapedCharacters: Record<string, string> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#39;': "'",
  '&#x27;': "'",
  '&#x60;': '`',
  '&#x3D;': '=',
}

/**
 * Decodes texts that are stored with escaped tags. Other entities are left alone, because links may contain text like "&copy=2".
 */
const decodeEntities = (text: string) => text.replace(/&(?:amp|lt|gt|quot|#39|#x27|#x60|#x3D);/g, (entity) => escapedCharacters[entity]!)

/** Sanitises rich text from a server: keeps formatting, pictures, tables and links, and removes scripts and forms. */
export function sanitiseHtml(html: string | null | undefined, { isEscaped = false } = {}): string {
  const text = html ?? ''
  return sanitiser.sanitize(isEscaped ? decodeEntities(text) : text, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'dialog'],
    // With a class or id, the text could look like a part of the app.
    FORBID_ATTR: ['class', 'id'],
  })
}
