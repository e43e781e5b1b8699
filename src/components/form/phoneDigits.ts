/** A phone number without what stands between its digits, also marks that nobody sees; input methods may write wide ones. */
export const joinPhone = (typed: string) => typed.normalize('NFKC').replace(/[\s\p{Cf}\p{Pd}]/gu, '')

/**
 * The same without China's calling code: contacts, and phones that fill in a number, write "+86 138 0000 0000", some
 * "86-138…". Those of Hong Kong, Macao and Taiwan lose their "+" alone: `isDeliveryPhone` wants the code.
 */
export const cleanPhone = (typed: string) =>
  joinPhone(typed)
    .replace(/^\W*(?:\+86|(?:00)?86(?=1[3-9]\d{9}$))\W*/, '')
    .replace(/^\+(?=85[23]|886)/, '')

/**
 * In place of `maxlength`, which cuts a pasted "139 1234 5678" before its blanks are gone: `typed` is clean already.
 * Like there, a full field takes nothing more, wherever it is typed.
 */
export const cutTyped = (typed: string, before: string, maxlength = Infinity) =>
  typed.length > maxlength && before.length === maxlength ? before : typed.slice(0, maxlength)

/** For a mobile number in a bare field: of what is typed or pasted ("+86 138 0000 0000") its eleven digits stay, and are returned. */
export function keepPhoneDigits({ target }: Event, before: string): string {
  const field = target as HTMLInputElement
  field.value = cutTyped(cleanPhone(field.value).replace(/\D/g, ''), before, 11)
  return field.value
}
