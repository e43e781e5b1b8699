import type { RegionNode } from '@/api/addresses'
import { areaList } from '@vant/area-data'
import type { Platform } from '../../platform'

const pinyin = new Intl.Collator('zh-Hans-CN-u-co-pinyin')

/** For each letter, the first character in pinyin order that begins with it. */
const letterStarts = Object.entries({
  A: '阿', B: '八', C: '嚓', D: '哒', E: '妸', F: '发', G: '旮', H: '哈', J: '讥', K: '咔', L: '垃', M: '妈',
  N: '拏', O: '噢', P: '妑', Q: '七', R: '呥', S: '扨', T: '它', W: '穵', X: '夕', Y: '丫', Z: '帀',
}) // prettier-ignore

/** Names that are sorted under another letter than their first character suggests. */
const letterExceptions: Record<string, string> = { 重庆: 'C', 长: 'C', 厦: 'X', 乐清: 'Y', 番禺: 'P', 单县: 'S', 尉犁: 'Y' }

const toLetter = (name: string) =>
  Object.entries(letterExceptions).find(([start]) => name.startsWith(start))?.[1] ??
  letterStarts.findLast(([, first]) => pinyin.compare(first, name.charAt(0)) <= 0)?.[0] ??
  'A'

const levels = [areaList.province_list, areaList.city_list, areaList.county_list]

/** Region codes have two digits per level: 330000, 330100, 330106. */
const parentOf = (code: number, level: number) => (level === 1 ? 0 : Math.floor(code / 100 ** (4 - level)) * 100 ** (4 - level))

export const listRegions = (parentId: number): RegionNode[] => {
  const level = parentId === 0 ? 1 : parentId % 10000 === 0 ? 2 : parentId % 100 === 0 ? 3 : 4
  // There is no data on streets, so districts have no children.
  return Object.entries(levels[level - 1] ?? {})
    .filter(([code]) => parentOf(Number(code), level) === parentId)
    .map(([code, name]) => ({ id: Number(code), name, level, sortCode: toLetter(name) }))
}

/** The regions of China. */
export function serveRegions({ api }: Platform) {
  api.get('/allocation/addressList/:parentId', 'anyone', ({ number }) => listRegions(number('parentId')))
}
