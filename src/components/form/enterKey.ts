import { isInputMethodKey } from '@/kit/keyboard'

/** The field after this one in the form; undefined after the last one. */
function findNextField(form: EventTarget | null, field: EventTarget | null) {
  const fields = [...(form as HTMLElement).querySelectorAll<HTMLElement>('input:not([type=checkbox], [readonly]), textarea')]
  return fields[fields.indexOf(field as HTMLElement) + 1]
}

/** For the form's `focusin` event: labels the keyboard's Enter key "next" or "done". */
export function labelEnterKey({ currentTarget, target }: FocusEvent) {
  if (target instanceof HTMLInputElement) target.enterKeyHint = findNextField(currentTarget, target) ? 'next' : 'done'
}

/** For the Enter key's `keydown` event in a form: moves to the next field. In the last field, the form decides what happens. */
export function handleEnterKey(event: KeyboardEvent, onLastField: (field: HTMLInputElement) => unknown) {
  const { currentTarget, target } = event
  if (isInputMethodKey(event) || !(target instanceof HTMLInputElement)) return
  event.preventDefault()
  const next = findNextField(currentTarget, target)
  if (next) next.focus()
  else onLastField(target)
}
