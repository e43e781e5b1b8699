/**
 * In place of `maxlength`, which cuts a pasted "139 1234 5678" before its blanks are gone: `typed` is clean already.
 * Like there, a full field takes nothing more, wherever it is typed.
 */
export const cutTyped = (typed: string, before: string, maxlength = Infinity) =>
  typed.length > maxlength && before.length === maxlength ? before : typed.slice(0, maxlength)

/** For a mobile number in a bare field: of what is typed or pasted ("+86 138 0000 0000") its eleven digits stay, and are returned. */
export function keepPhoneDigits({ target }: Event, before: string): string {
  const field = target as HTMLInputElement
  field.value = cutTyped(field.value.replace(/^\D*\+86|\D/g, ''), before, 11)
  return field.value
}
