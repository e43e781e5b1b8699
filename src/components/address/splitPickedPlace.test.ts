import { expect, test } from 'vitest'
import { stripRegion } from './splitPickedPlace'

const named = (...names: string[]) => names.map((name) => ({ name }))
const hangzhou = named('浙江省', '杭州市', '上城区')
const shanghai = named('上海市', '上海市', '黄浦区')

test.each([
  ['浙江省杭州市上城区清波巷5号', hangzhou, '清波巷5号'],
  ['杭州市上城区清波巷5号', hangzhou, '清波巷5号'],
  ['上城区清波巷5号图书馆', hangzhou, '清波巷5号图书馆'],
  ['浙江省杭州市清波巷5号', hangzhou, '清波巷5号'],
  ['清波巷5号', hangzhou, '清波巷5号'],
  ['杭州市民中心', hangzhou, '杭州市民中心'],
  ['上海市黄浦区中山东一路', shanghai, '中山东一路'],
  ['上海市上海市黄浦区中山东一路', shanghai, '中山东一路'],
  ['上海市民广场', shanghai, '上海市民广场'],
  ['浙江省杭州市清波巷5号', [], '浙江省杭州市清波巷5号'],
])('removes only a region at the start of %s', (text, region, rest) => {
  expect(stripRegion(text, region)).toBe(rest)
})
