import { expect, test } from 'vitest'
import { mount } from '../../../test/mountComponent'
import { listTicks, settleRange, settleThumb, type Range, type Scale } from './range'
import RangeSlider from './RangeSlider.vue'

const yuan: Scale = { min: 0, max: 100, step: 1 }

test.each<[string, Range, Range, Scale, Range]>([
  ['goes to the next step', [10.4, 50.5], [0, 100], yuan, [10, 51]],
  ['keeps the lower end below the upper one', [70, 60], [20, 60], yuan, [59, 60]],
  ['keeps the upper end above the lower one', [30, 10], [30, 60], yuan, [30, 31]],
  ['leaves a step where both ends are the lowest value', [0, 0], [0, 100], yuan, [0, 1]],
  ['never leaves the scale', [0, 0], [20, 60], yuan, [0, 1]],
  ['never leaves the scale at its end', [150, 200], [0, 100], yuan, [99, 100]],
  ['adds up fractions', [0.31, 0.74], [0, 1], { min: 0, max: 1, step: 0.1 }, [0.3, 0.7]],
])('a range %s', (_, wanted, present, scale, settled) => {
  expect(settleRange(wanted, present, scale)).toEqual(settled)
})

test.each<[Scale, number, number]>([
  [{ min: 0, max: 50, step: 0.5 }, 1.26, 1.5],
  [{ min: 0, max: 50, step: 0.5 }, 1.24, 1],
  [{ min: 0, max: 10, step: 6 }, 9.5, 10],
  [{ min: 5, max: 50, step: 1 }, -3, 5],
])('on %o a thumb at %d settles at %d', (scale, value, settled) => {
  expect(settleThumb(value, scale)).toBe(settled)
})

test.each([
  [50, [0, 10, 20, 30, 40, 50]],
  [15, [0, 3, 6, 9, 12, 15]],
  [5, [0, 1, 2, 3, 4, 5]],
  [7, [0, 2, 4, 6, 7]],
])('a scale up to %d is marked at %o', (max, ticks) => {
  expect(listTicks({ min: 0, max, step: 1 })).toEqual(ticks)
})

test('thumbs that may meet pass each other, and the range stays in order', async () => {
  const chosen: Range[] = []
  const slider = mount(RangeSlider, {
    modelValue: [10, 20],
    max: 50,
    meets: true,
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
