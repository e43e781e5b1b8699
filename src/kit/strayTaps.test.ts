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
    'a dialog ignores a tap right after it has appeared under the finger',
    [
      ['page', 0],
      ['dialog comes', 100],
      ['dialog', 180, 55],
    ],
    ['page'],
  ],
  [
    'a dialog ignores repeated taps until they pause',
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
    'a dialog accepts a tap after a pause',
    [
      ['page', 0],
      ['dialog comes', 100],
      ['dialog', 700],
    ],
    ['page', 'dialog'],
  ],
  [
    'a dialog accepts a quick tap in another place',
    [
      ['page', 0],
      ['dialog comes', 100],
      ['dialog', 180, 200],
    ],
    ['page', 'dialog'],
  ],
  [
    'a page ignores the second half of the double tap that closed a dialog',
    [
      ['dialog comes', 0],
      ['dialog', 1000],
      ['page', 1180],
    ],
    ['dialog'],
  ],
  [
    'a page accepts the next tap after a dialog was closed',
    [
      ['dialog comes', 0],
      ['dialog', 1000],
      ['page', 1300],
    ],
    ['dialog', 'page'],
  ],
  [
    'a sheet that only offers a choice accepts quick taps',
    [
      ['page', 0],
      ['choice comes', 40],
      ['choice', 400],
      ['choice', 550],
    ],
    ['page', 'choice', 'choice'],
  ],
  [
    'a dialog ignores quick taps that a choice sheet accepts',
    [
      ['page', 0],
      ['dialog comes', 40],
      ['dialog', 400],
      ['dialog', 950],
    ],
    ['page'],
  ],
  [
    'a dialog that follows a choice ignores taps until they pause',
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
    'a choice ignores the end of a press that began before it appeared',
    [
      ['page pressed', 0],
      ['choice comes', 300],
      ['choice released', 700],
    ],
    [],
  ],
  [
    'a page accepts quick repeated taps',
    [
      ['page', 0],
      ['page', 100],
      ['page', 200],
    ],
    ['page', 'page', 'page'],
  ],
  [
    'a button that has changed to the next step ignores taps until they pause',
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
    'the button of the next row ignores a quick tap in the same place',
    [
      ['accept', 0],
      ['accept next', 200],
      ['accept', 500],
      ['accept', 700, 200],
    ],
    ['accept', 'accept'],
  ],
])('%s', (_, steps, expected) => {
  onTestFinished(guardStrayTaps())
  document.body.innerHTML =
    '<div class="kit-layer"><button id="page"></button><button id="accept" class="kit-act"></button></div>' +
    '<div class="kit-layer"><button id="dialog"></button></div>' +
    '<div class="kit-layer kit-choice"><button id="choice"></button></div>'
  const clicked: string[] = []
  document.body.onclick = ({ target }) => clicked.push((target as Element).id)
  for (const [what, time, clientX = 50] of steps) {
    const [id = '', change] = what.split(' ')
    const element = document.getElementById(id)!
    const send = (event: Event) => {
      Object.defineProperty(event, 'timeStamp', { value: time })
      element.dispatchEvent(event)
    }
    if (change === 'turns') element.textContent = 'deliver'
    else if (change === 'next') element.replaceWith(element.cloneNode())
    else if (change === 'comes') send(Object.assign(new Event('animationstart', { bubbles: true }), { animationName: 'kit-shield' }))
    else
      for (const type of change === 'pressed' ? ['pointerdown'] : change === 'released' ? ['click'] : ['pointerdown', 'click'])
        send(new MouseEvent(type, { bubbles: true, detail: 1, clientX }))
  }
  document.body.onclick = null
  expect(clicked).toEqual(expected)
})
