import { expect, test } from 'vitest'
import { mount } from '../../../test/mountComponent'
import { listTicks, snapRange, snapThumb, type Range, type Scale } from './range'
import RangeSlider from './RangeSlider.vue'

const yuan: Scale = { min: 0, max: 100, step: 1 }

test.each<[string, Range, Range, Scale, Range]>([
  ['is rounded to the nearest steps', [10.4, 50.5], [0, 100], yuan, [10, 51]],
  ['keeps its lower end below its upper end', [70, 60], [20, 60], yuan, [59, 60]],
  ['keeps its upper end above its lower end', [30, 10], [30, 60], yuan, [30, 31]],
  ['stays one step wide if its upper end is moved to the start of the scale', [0, 0], [0, 100], yuan, [0, 1]],
  ['stays on the scale if both ends are moved to its start', [0, 0], [20, 60], yuan, [0, 1]],
  ['stays on the scale if both ends are moved beyond its end', [150, 200], [0, 100], yuan, [99, 100]],
  ['has no rounding errors with fractional steps', [0.31, 0.74], [0, 1], { min: 0, max: 1, step: 0.1 }, [0.3, 0.7]],
])('a range %s', (_, wanted, present, scale, settled) => {
  expect(snapRange(wanted, present, scale)).toEqual(settled)
})

test.each<[Scale, number, number]>([
  [{ min: 0, max: 50, step: 0.5 }, 1.26, 1.5],
  [{ min: 0, max: 50, step: 0.5 }, 1.24, 1],
  [{ min: 0, max: 10, step: 6 }, 9.5, 10],
  [{ min: 5, max: 50, step: 1 }, -3, 5],
])('on %o, a thumb at %d snaps to %d', (scale, value, settled) => {
  expect(snapThumb(value, scale)).toBe(settled)
})

test.each([
  [50, [0, 10, 20, 30, 40, 50]],
  [15, [0, 3, 6, 9, 12, 15]],
  [5, [0, 1, 2, 3, 4, 5]],
  [7, [0, 2, 4, 6, 7]],
])('a scale up to %d is marked at %o', (max, ticks) => {
  expect(listTicks({ min: 0, max, step: 1 })).toEqual(ticks)
})

test('with `canCross`, thumbs can pass each other and the range stays in order', async () => {
  const chosen: Range[] = []
  const slider = mount(RangeSlider, {
    modelValue: [10, 20],
    max: 50,
    canCross: true,
    'onUpdate:modelValue': (range: Range) => chosen.push(range),
  })
  const [first] = slider.element.querySelectorAll('input')
  for (const value of ['20', '35', '5']) {
    first!.value = value
    first!.dispatchEvent(new Event('input'))
    await slider.set({ modelValue: chosen.at(-1) })
    expect(first!.value).toBe(value)
  }
  expect(chosen).toEqual([[20, 20], [20, 35], [5, 20]]) // prettier-ignore
  await slider.set({ modelValue: [30, 50] })
  expect(first!.value).toBe('30')
})
