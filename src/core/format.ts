/** Formats prices, counts and phone numbers, and holds a few small helpers. */
import { toast } from '@/kit/feedback'
import { divideDecimal, type Decimal } from './money'

/** Such as "12.50". Anything that is not a number gives "0.00". */
export const formatPrice = (price: Decimal): string => (Number(price) || 0).toFixed(2)

/** Whether the goods used to cost more. Only then is their original price shown. */
export const isReduced = (goods?: { price?: Decimal; oriPrice?: Decimal } | null) => Number(goods?.oriPrice) > Number(goods?.price)

/** The price with the decimals that the server sent, as goods lists show it: "12.5", but "12.00" for 12. */
export function formatWrittenPrice(price: Decimal): string {
  if (!Number(price)) return formatPrice(price)
  const [whole, fraction = '00'] = String(price).split('.')
  return `${whole}.${fraction}`
}

/** A price as HTML, with separate font sizes for the sign, the whole yuan and the decimals, in pixels. */
export function formatPriceMarkup(price: Decimal, signSize = 12, wholeSize = 14, fractionSize = 12): string {
  const [whole, fraction] = formatPrice(price).split('.')
  return (
    `<span class="dollar" style="font-size:${signSize}px">￥</span>` +
    `<span style="font-size:${wholeSize}px">${whole}</span>` +
    `<span style="font-size:${fractionSize}px">.${fraction}</span>`
  )
}

/** Turns 5 into "05". */
export const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Such as "9999", "1.2万", "1000万" or "1.0亿". */
export function formatCount(count: Decimal): string {
  const number = Number(count) || 0
  if (number < 10_000) return String(number)
  if (number < 10_000_000) return `${divideDecimal(number, 10_000).toFixed(1)}万`
  if (number < 100_000_000) return `${divideDecimal(number, 10_000).toFixed(0)}万`
  return `${divideDecimal(number, 100_000_000).toFixed(1)}亿`
}

const chineseDigits = '零一二三四五六七八九'
const digitUnits = ['', '十', '百', '千']
const groupUnits = ['', '万', '亿', '万亿']

/** One group of up to four digits, without trailing zeros. */
const groupToChinese = (group: number): string =>
  [...String(group)]
    .map((digit, index, { length }) => (digit === '0' ? '零' : chineseDigits[+digit]! + digitUnits[length - 1 - index]!))
    .join('')
    .replace(/零+$/, '')
    .replace(/零+/g, '零')

/** Writes 10001 as "一万零一". */
export function toChineseNumber(value: number): string {
  if (!Number.isSafeInteger(value) || value < 0) throw new Error('请输入非负整数')
  if (value === 0) return '零'
  let text = ''
  let skipsDigits = false
  for (let index = groupUnits.length - 1; index >= 0; index--) {
    const group = Math.floor(value / 10_000 ** index) % 10_000
    if (group) text += (text && (skipsDigits || group < 1000) ? '零' : '') + groupToChinese(group) + groupUnits[index]
    skipsDigits = !group
  }
  return value >= 10 && value < 20 ? text.slice(1) : text
}

/** Turns the bytes of a PNG file into a data URL. */
export function arrayBufferToImage(bytes: ArrayBuffer): string {
  const text = Array.from(new Uint8Array(bytes), (byte) => String.fromCharCode(byte)).join('')
  return `data:image/png;base64,${btoa(text)}`
}

/** Copies plain data: objects, arrays, strings, numbers and booleans. The source may be reactive. */
export function deepClone<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(deepClone) as T
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, deepClone(field)])) as T
}

/** A mainland mobile number, as accepted for logins. Merchant forms are stricter: `isMobileNumber`. */
export const isPhoneNumber = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** Same as `isPhoneNumber`, but shows a message if the number is invalid. */
export function checkPhoneNumber(phone: string): boolean {
  const isValid = isPhoneNumber(phone)
  if (!isValid) toast('请输入正确的手机号')
  return isValid
}

/** Such as "138****0001". Numbers with fewer digits, as in other regions, are left as they are. */
export const maskPhone = (phone: string | undefined) =>
  phone && phone.length > 10 ? `${phone.slice(0, 3)}****${phone.slice(7)}` : (phone ?? '')
