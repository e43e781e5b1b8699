import { existsSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { routePaths } from '@/app/routes'
import { bus } from '@/kit/bus'
import { createPlatform } from '~platform/index'
import { openPage, type OpenOptions, type Screen } from '../page'
import { deadButtons } from '../visibleText'
import { demoNow, recordPages } from './recordPages'

/** "npm test -- takeout" opens the pages of that area alone. */
const areas = process.env.ORVANE_AREAS?.split(',') ?? []

const wanted = routePaths.filter((path) => !areas.length || areas.some((area) => `/${path}/`.includes(`/${area}/`)))

const GROUPS = 8

/** A page may show nothing but a picture. */
const isFilled = (screen: Screen) => !!screen.text() || !!screen.query('.page-layer.is-top .page-scroller :is(img, canvas, video)')

/** Pictures of ours that the page names and nobody has drawn. */
const missingPictures = () =>
  [...document.querySelectorAll('img')]
    .map(({ src }) => src && decodeURI(new URL(src, location.href).pathname))
    .filter((path) => path.startsWith('/static/') && !existsSync(`public${path}`))

/** What a page shows, without toasts and figures: numbers of orders differ each time. */
const linesOf = (screen: Screen) =>
  screen
    .text()
    .split('\n')
    .filter((line) => line.trim() && !screen.toasts().includes(line.trim()))
    .map((line) => line.replace(/\d+/g, '#').trim())

/** Opens one eighth of the pages. Neighbours in the table lie in one group: they share their modules. */
export function openRoutes(group: number) {
  const size = Math.ceil(wanted.length / GROUPS)
  const paths = areas.length ? (group === 1 ? wanted : []) : wanted.slice((group - 1) * size, group * size)

  if (!paths.length) return test.skip(`group ${group} has no pages yet`)
  test.each(paths)('%s opens, with a login and without', async (path) => {
    for (const as of ['seller', null] as const) {
      const person = as ?? 'a stranger'
      expect(isFilled(await openPage(`/${path}`, { as })), `filled for ${person}`).toBe(true)
      expect(deadButtons(), `buttons without effect for ${person}`).toEqual([])
      expect(missingPictures(), `pictures without a file for ${person}`).toEqual([])
    }
  })

  const isHere = (address: string) => paths.includes(address.split('?')[0]!)
  const cases = [
    ...paths.map((path) => [path, 'seller'] as const),
    ...(['buyer', 'seller'] as const).flatMap((as) => recordPages[as].filter(isHere).map((address) => [address, as] as const)),
  ]
  test.each(cases)('%s is whole for the %s after a cut line and one tap', async (address, as) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    // The platforms have one clock, so that both pages show the same times.
    vi.useFakeTimers({ now: demoNow, toFake: ['Date'], shouldAdvanceTime: true })
    const open = (before?: OpenOptions['before']) => openPage(`/${address}`, { as, platform: createPlatform({ now: demoNow }), before })
    const whole = linesOf(await open())
    let mend = () => {}
    const screen = await open(({ cut }) => (mend = cut()))
    mend()
    const again = screen.queryAll('button').find(({ textContent }) => textContent!.includes('点击重试'))
    if (again) await screen.tap(again)
    else bus.emit('netWorkStatusChange', true)
    await screen.settle()
    const shown = linesOf(screen)
    expect(whole.filter((line) => !shown.includes(line))).toEqual([])
  })
}
