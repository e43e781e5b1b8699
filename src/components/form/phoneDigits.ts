/** Removes spaces, dashes and invisible characters from a phone number, and converts full-width digits. */
export const removeSeparators = (typed: string) => typed.normalize('NFKC').replace(/[\s\p{Cf}\p{Pd}]/gu, '')

/**
 * Also removes China's calling code: contacts and autofill write "+86 138 0000 0000", some "86-138…". Numbers of Hong Kong, Macao
 * and Taiwan only lose their "+", because `isDeliveryPhone` needs the code.
 */
export const cleanPhone = (typed: string) =>
  removeSeparators(typed)
    .replace(/^\W*(?:\+86|(?:00)?86(?=1[3-9]\d{9}$))\W*/, '')
    .replace(/^\+(?=85[23]|886)/, '')

/**
 * Replaces `maxlength`, which would cut a pasted "139 1234 5678" before its spaces are removed. `typed` is already clean. As with
 * `maxlength`, a full field accepts nothing more, wherever the caret is.
 */
export const limitLength = (typed: string, before: string, maxlength = Infinity) =>
  typed.length > maxlength && before.length === maxlength ? before : typed.slice(0, maxlength)

/**
 * Reduces the text of a plain field to the eleven digits of a mobile number, and returns them. A pasted "+86 138 0000 0000" works
 * too.
 */
export function keepPhoneDigits({ target }: Event, before: string): string {
  const field = target as HTMLInputElement
  field.value = limitLength(cleanPhone(field.value).replace(/\D/g, ''), before, 11)
  return field.value
}
