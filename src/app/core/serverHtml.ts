import createSanitiser from 'dompurify'

const sanitiser = createSanitiser(window)

sanitiser.addHook('afterSanitizeAttributes', (element) => {
  if (element instanceof HTMLAnchorElement && element.hasAttribute('href')) {
    element.target = '_blank'
    element.rel = 'noopener noreferrer'
  }
  // A text lies where it stands: it cannot cover the page's own buttons.
  if (element instanceof HTMLElement) element.style.removeProperty('position')
})

/** Some texts are stored with their tags escaped. */
function decodeEntities(text: string): string {
  const area = document.createElement('textarea')
  area.innerHTML = text
  return area.value
}

/** Rich text from a server, safe to show: formatting, pictures, tables and links, nothing that runs. */
export function sanitiseHtml(html: string | null | undefined, { isEscaped = false } = {}): string {
  const text = html ?? ''
  return sanitiser.sanitize(isEscaped ? decodeEntities(text) : text, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'dialog'],
  })
}
