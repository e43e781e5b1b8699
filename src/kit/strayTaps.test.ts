import { expect, onTestFinished, test } from 'vitest'
import { guardStrayTaps } from './strayTaps'

test.each<[string, [layer: string, time: number, x: number][], string[]]>([
  [
    'a dialog under the finger',
    [
      ['page', 0, 50],
      ['dialog', 180, 55],
    ],
    ['page'],
  ],
  [
    'a third tap of the same row',
    [
      ['page', 0, 50],
      ['dialog', 180, 50],
      ['dialog', 360, 50],
    ],
    ['page'],
  ],
  [
    'a tap after a look at the dialog',
    [
      ['page', 0, 50],
      ['dialog', 400, 50],
    ],
    ['page', 'dialog'],
  ],
  [
    'a quick tap somewhere else',
    [
      ['page', 0, 50],
      ['dialog', 180, 200],
    ],
    ['page', 'dialog'],
  ],
  [
    'a button that counts',
    [
      ['page', 0, 50],
      ['page', 100, 50],
      ['page', 200, 50],
    ],
    ['page', 'page', 'page'],
  ],
])('%s', (_, taps, heard) => {
  onTestFinished(guardStrayTaps())
  document.body.innerHTML =
    '<div class="kit-layer"><button id="page"></button></div><div class="kit-layer"><button id="dialog"></button></div>'
  const got: string[] = []
  document.body.onclick = ({ target }) => got.push((target as Element).id)
  for (const [id, time, clientX] of taps) {
    const tap = new MouseEvent('click', { bubbles: true, detail: 1, clientX })
    Object.defineProperty(tap, 'timeStamp', { value: time })
    document.getElementById(id)!.dispatchEvent(tap)
  }
  document.body.onclick = null
  expect(got).toEqual(heard)
})
