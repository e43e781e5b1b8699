import { isForWord } from '@/kit/keyboard'

/** Enter goes from field to field of a form, which listens to `focusin` and to the key. */
function following(form: EventTarget | null, field: EventTarget | null) {
  const fields = [...(form as HTMLElement).querySelectorAll<HTMLElement>('input:not([type=checkbox], [readonly]), textarea')]
  return fields[fields.indexOf(field as HTMLElement) + 1]
}

/** What the keyboard writes on its Enter key. */
export function nameEnterKey({ currentTarget, target }: FocusEvent) {
  if (target instanceof HTMLInputElement) target.enterKeyHint = following(currentTarget, target) ? 'next' : 'done'
}

/** What the key does in the last field is up to the form. */
export function pressEnter(event: KeyboardEvent, atEnd: (field: HTMLInputElement) => unknown) {
  const { currentTarget, target } = event
  if (isForWord(event) || !(target instanceof HTMLInputElement)) return
  event.preventDefault()
  const next = following(currentTarget, target)
  if (next) next.focus()
  else atEnd(target)
}
