import { beforeEach, expect, test, vi } from 'vitest'
import { listRegions, type RegionNode } from '@/api/addresses'
import { mount } from '../../../test/mountComponent'
import AddressChoose from './AddressChoose.vue'

vi.mock('@/api/addresses')

const node = (id: number, level: number | string, name: string, sortCode = 'A') => ({ id, level, name, sortCode }) as RegionNode
const tree: Record<number, RegionNode[]> = {
  0: [node(1, 1, '浙江省', 'Z'), node(2, 1, '安徽省'), node(3, 1, '没有字母', '1')],
  1: [node(11, 2, '杭州市'), node(12, 2, '宁波市')],
  11: [node(111, '3', '西湖区')],
  111: [node(1111, 4, '北山街道')],
  12: [node(121, 3, '海曙区')],
}
const settle = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(
  () =>
    void vi
      .mocked(listRegions)
      .mockReset()
      .mockImplementation(async (id) => tree[Number(id)] ?? []),
)

async function openPicker(props = {}) {
  const paths: string[][] = []
  const picker = mount(AddressChoose, {
    show: true,
    onAddressInfo: (path: RegionNode[]) => paths.push(path.map(({ name }) => name)),
    ...props,
  })
  await settle()
  const all = (selector: string) => [...picker.element.querySelectorAll<HTMLElement>(selector)]
  const textOf = (element: HTMLElement) => element.textContent!.trim()
  const tapIn = async (selector: string, names: string[]) => {
    for (const name of names) {
      all(selector)
        .find((element) => textOf(element) === name)!
        .click()
      await settle()
    }
  }
  return {
    paths,
    path: () =>
      all('.path > *')
        .map((chip) => (chip.matches('.current') ? `[${textOf(chip)}]` : textOf(chip)))
        .join(' '),
    regions: () => all('.group button').map(textOf),
    choose: (...names: string[]) => tapIn('.group button', names),
    reopenLevel: (name: string) => tapIn('.path button', [name]),
    retry: () => tapIn('.failed button', ['重试']),
  }
}

test.each([
  ['a leaf', undefined, ['浙江省', '杭州市', '西湖区', '北山街道']],
  ['a province without cities', undefined, ['安徽省']],
  ['level 2', '2', ['浙江省', '杭州市']],
  ['level 3', '3', ['浙江省', '杭州市', '西湖区']],
])('returns the path as soon as it reaches %s', async (_, level, names) => {
  const picker = await openPicker({ level })
  expect(picker.regions()).toEqual(['安徽省', '浙江省'])
  await picker.choose(...names)
  expect(picker.paths).toEqual([names])
})

test('an earlier level of the path can be reopened and changed', async () => {
  const picker = await openPicker()
  await picker.choose('浙江省', '杭州市')
  expect(picker.path()).toBe('浙江省 杭州市 [请选择]')
  await picker.choose('西湖区', '北山街道')

  await picker.reopenLevel('杭州市')
  expect(picker.regions()).toEqual(['杭州市', '宁波市'])
  await picker.choose('杭州市')
  expect(picker.path()).toBe('浙江省 杭州市 [西湖区] 北山街道')

  await picker.reopenLevel('杭州市')
  await picker.choose('宁波市')
  expect(picker.path()).toBe('浙江省 宁波市 [请选择]')
  await picker.choose('海曙区')
  expect(picker.paths.slice(1)).toEqual([['浙江省', '宁波市', '海曙区']])
})

test('keeps the picker usable after a reply without regions', async () => {
  const picker = await openPicker()
  vi.mocked(listRegions).mockResolvedValueOnce({ code: 900, msg: '稍后再试' } as never)
  await picker.choose('浙江省')
  expect(picker.regions()).toEqual(['安徽省', '浙江省'])
  expect(picker.paths).toEqual([])
  await picker.retry()
  expect(picker.regions()).toEqual(['杭州市', '宁波市'])
})

test('shows the regions of the last tap, whichever reply arrives last', async () => {
  const picker = await openPicker()
  let answerLate = (_: RegionNode[]) => {}
  vi.mocked(listRegions).mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  await picker.choose('安徽省')
  await picker.choose('浙江省')
  answerLate([])
  await settle()
  expect(picker.path()).toBe('浙江省 [请选择]')
  expect(picker.paths).toEqual([])
})
