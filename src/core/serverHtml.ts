import createSanitiser from 'dompurify'

const sanitiser = createSanitiser(window)

sanitiser.addHook('afterSanitizeAttributes', (element) => {
  if (element.hasAttribute('href')) {
    element.setAttribute('target', '_blank')
    element.setAttribute('rel', 'noopener noreferrer')
  }
  // A text lies where it stands: it cannot cover the page's own buttons.
  if (element instanceof HTMLElement) for (const name of ['position', 'z-index']) element.style.removeProperty(name)
  // Only a silent film begins by itself, and goes on after a rest: the others need a button for it.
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

/** Some texts are stored with their tags escaped. Other entities belong to the HTML: links hold texts like "&copy=2". */
const decodeEntities = (text: string) => text.replace(/&(?:amp|lt|gt|quot|#39|#x27|#x60|#x3D);/g, (entity) => escapedCharacters[entity]!)

/** Rich text from a server, safe to show: formatting, pictures, tables and links, nothing that runs. */
export function sanitiseHtml(html: string | null | undefined, { isEscaped = false } = {}): string {
  const text = html ?? ''
  return sanitiser.sanitize(isEscaped ? decodeEntities(text) : text, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'dialog'],
    // They would dress the text as parts of the app.
    FORBID_ATTR: ['class', 'id'],
  })
}
