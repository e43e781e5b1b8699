/** Values as people read them, and two small helpers for forms. */
import { toast } from '@/kit/feedback'
import { divideDecimal, type Decimal } from './money'

/** "12.50". What is no number reads as "0.00". */
export const formatPrice = (price: Decimal): string => (Number(price) || 0).toFixed(2)

/** Whether goods cost more before: only then their former price is shown. */
export const isReduced = (goods?: { price?: Decimal; oriPrice?: Decimal } | null) => Number(goods?.oriPrice) > Number(goods?.price)

/** With the digits of the server, as goods lists show it: "12.5", but "12.00" for 12. */
export function formatWrittenPrice(price: Decimal): string {
  if (!Number(price)) return formatPrice(price)
  const [whole, fraction = '00'] = String(price).split('.')
  return `${whole}.${fraction}`
}

/** A price as markup, its sign, whole yuan and decimals in sizes of their own (pixels). */
export function formatPriceMarkup(price: Decimal, signSize = 12, wholeSize = 14, fractionSize = 12): string {
  const [whole, fraction] = formatPrice(price).split('.')
  return (
    `<span class="dollar" style="font-size:${signSize}px">￥</span>` +
    `<span style="font-size:${wholeSize}px">${whole}</span>` +
    `<span style="font-size:${fractionSize}px">.${fraction}</span>`
  )
}

/** 5 as "05". */
export const twoDigits = (value: number) => String(value).padStart(2, '0')

/** 9999, 1.2万, 1000万, 1.0亿. */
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

/** One group of four digits, without zeros at its ends. */
const groupToChinese = (group: number): string =>
  [...String(group)]
    .map((digit, index, { length }) => (digit === '0' ? '零' : chineseDigits[+digit]! + digitUnits[length - 1 - index]!))
    .join('')
    .replace(/零+$/, '')
    .replace(/零+/g, '零')

/** 10001 is 一万零一. */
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

/** The bytes of a PNG file as a picture's address. */
export function arrayBufferToImage(bytes: ArrayBuffer): string {
  const text = Array.from(new Uint8Array(bytes), (byte) => String.fromCharCode(byte)).join('')
  return `data:image/png;base64,${btoa(text)}`
}

/** A copy of plain data (records, lists, texts, numbers and flags), reactive or not. */
export function deepClone<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(deepClone) as T
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, deepClone(field)])) as T
}

/** A mainland mobile number, as logins take it. Forms of merchants are stricter: `isMobileNumber`. */
export const isPhoneNumber = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** The same, but says so to the person when it is none. */
export function checkPhoneNumber(phone: string): boolean {
  const isValid = isPhoneNumber(phone)
  if (!isValid) toast('请输入正确的手机号')
  return isValid
}

/** "138****0001". A number with fewer digits, as other regions have them, stands as it is. */
export const maskPhone = (phone: string | undefined) =>
  phone && phone.length > 10 ? `${phone.slice(0, 3)}****${phone.slice(7)}` : (phone ?? '')
