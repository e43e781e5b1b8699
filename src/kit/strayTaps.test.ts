import { expect, onTestFinished, test } from 'vitest'
import { guardStrayTaps } from './strayTaps'

type Step = [
  what:
    | 'page'
    | 'page pressed'
    | 'dialog'
    | 'dialog comes'
    | 'choice'
    | 'choice comes'
    | 'choice released'
    | 'accept'
    | 'accept turns'
    | 'accept next',
  time: number,
  x?: number,
]

test.each<[string, Step[], string[]]>([
  [
    'a dialog under the finger',
    [
      ['page', 0],
      ['dialog comes', 100],
      ['dialog', 180, 55],
    ],
    ['page'],
  ],
  [
    'somebody who taps on and on, and then wants it',
    [
      ['page', 0],
      ['page', 500],
      ['dialog comes', 600],
      ['dialog', 1000],
      ['dialog', 1500],
      ['dialog', 2200],
      ['dialog', 2600],
    ],
    ['page', 'page', 'dialog', 'dialog'],
  ],
  [
    'a tap after a look at the dialog',
    [
      ['page', 0],
      ['dialog comes', 100],
      ['dialog', 700],
    ],
    ['page', 'dialog'],
  ],
  [
    'a quick tap somewhere else',
    [
      ['page', 0],
      ['dialog comes', 100],
      ['dialog', 180, 200],
    ],
    ['page', 'dialog'],
  ],
  [
    'the second half of a double tap, on what the first has uncovered',
    [
      ['dialog comes', 0],
      ['dialog', 1000],
      ['page', 1180],
    ],
    ['dialog'],
  ],
  [
    'one page back after the other',
    [
      ['dialog comes', 0],
      ['dialog', 1000],
      ['page', 1300],
    ],
    ['dialog', 'page'],
  ],
  [
    'brisk people, where something is only chosen',
    [
      ['page', 0],
      ['choice comes', 40],
      ['choice', 400],
      ['choice', 550],
    ],
    ['page', 'choice', 'choice'],
  ],
  [
    'the same people, where it counts',
    [
      ['page', 0],
      ['dialog comes', 40],
      ['dialog', 400],
      ['dialog', 950],
    ],
    ['page'],
  ],
  [
    'what counts comes up where something was chosen',
    [
      ['page', 0],
      ['choice comes', 40],
      ['choice', 550],
      ['dialog comes', 600],
      ['dialog', 1100],
      ['dialog', 1800],
    ],
    ['page', 'choice', 'dialog'],
  ],
  [
    'a finger that was down before the choice came up',
    [
      ['page pressed', 0],
      ['choice comes', 300],
      ['choice released', 700],
    ],
    [],
  ],
  [
    'a button that counts',
    [
      ['page', 0],
      ['page', 100],
      ['page', 200],
    ],
    ['page', 'page', 'page'],
  ],
  [
    'an order whose next step comes under the finger',
    [
      ['accept', 0],
      ['accept turns', 200],
      ['accept', 400],
      ['accept', 900],
      ['accept', 1600],
    ],
    ['accept', 'accept'],
  ],
  [
    'a list that moves up by the row that was done',
    [
      ['accept', 0],
      ['accept next', 200],
      ['accept', 500],
      ['accept', 700, 200],
    ],
    ['accept', 'accept'],
  ],
])('%s', (_, steps, heard) => {
  onTestFinished(guardStrayTaps())
  document.body.innerHTML =
    '<div class="kit-layer"><button id="page"></button><button id="accept" class="kit-act"></button></div>' +
    '<div class="kit-layer"><button id="dialog"></button></div>' +
    '<div class="kit-layer kit-choice"><button id="choice"></button></div>'
  const got: string[] = []
  document.body.onclick = ({ target }) => got.push((target as Element).id)
  for (const [what, time, clientX = 50] of steps) {
    const [id = '', comes] = what.split(' ')
    const element = document.getElementById(id)!
    const send = (event: Event) => {
      Object.defineProperty(event, 'timeStamp', { value: time })
      element.dispatchEvent(event)
    }
    if (comes === 'turns') element.textContent = 'deliver'
    else if (comes === 'next') element.replaceWith(element.cloneNode())
    else if (comes === 'comes') send(Object.assign(new Event('animationstart', { bubbles: true }), { animationName: 'kit-shield' }))
    else
      for (const type of comes === 'pressed' ? ['pointerdown'] : comes === 'released' ? ['click'] : ['pointerdown', 'click'])
        send(new MouseEvent(type, { bubbles: true, detail: 1, clientX }))
  }
  document.body.onclick = null
  expect(got).toEqual(heard)
})
