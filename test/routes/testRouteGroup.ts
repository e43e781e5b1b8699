import { existsSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { routePaths } from '@/app/routes'
import { bus } from '@/kit/bus'
import { createPlatform } from '~platform/index'
import { openPage, type OpenOptions, type Screen } from '../page'
import { deadButtons } from '../visibleText'
import { demoNow, recordPages } from './recordPages'

/** "npm test -- takeout" only opens the pages of that area. */
const areas = process.env.ORVANE_AREAS?.split(',') ?? []

const selectedPaths = routePaths.filter((path) => !areas.length || areas.some((area) => `/${path}/`.includes(`/${area}/`)))

const GROUPS = 8

/** A page may show nothing but a picture. */
const isFilled = (screen: Screen) => !!screen.text() || !!screen.query('.page-layer.is-top .page-scroller :is(img, canvas, video)')

/** Pictures of the app that are used on the page but don't exist. */
const missingPictures = () =>
  [...document.querySelectorAll('img')]
    .map(({ src }) => src && decodeURI(new URL(src, location.href).pathname))
    .filter((path) => path.startsWith('/static/') && !existsSync(`public${path}`))

/** The text of a page without toasts and digits, because order numbers differ each time. */
const linesOf = (screen: Screen) =>
  screen
    .text()
    .split('\n')
    .filter((line) => line.trim() && !screen.toasts().includes(line.trim()))
    .map((line) => line.replace(/\d+/g, '#').trim())

/** Tests one eighth of the pages. Neighbours in the route table are in the same group, because they share modules. */
export function testRouteGroup(group: number) {
  const size = Math.ceil(selectedPaths.length / GROUPS)
  const paths = areas.length ? (group === 1 ? selectedPaths : []) : selectedPaths.slice((group - 1) * size, group * size)

  if (!paths.length) return test.skip(`group ${group} has no pages yet`)
  test.each(paths)('%s opens with and without a login', async (path) => {
    for (const as of ['seller', null] as const) {
      const person = as ?? 'a guest'
      expect(isFilled(await openPage(`/${path}`, { as })), `filled for ${person}`).toBe(true)
      expect(deadButtons(), `buttons without effect for ${person}`).toEqual([])
      expect(missingPictures(), `pictures without a file for ${person}`).toEqual([])
    }
  })

  const isInGroup = (address: string) => paths.includes(address.split('?')[0]!)
  const cases = [
    ...paths.map((path) => [path, 'seller'] as const),
    ...(['buyer', 'seller'] as const).flatMap((as) => recordPages[as].filter(isInGroup).map((address) => [address, as] as const)),
  ]
  test.each(cases)('%s is complete for the %s after a lost connection and one tap', async (address, as) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    // The platforms have the same clock, so that both pages show the same times.
    vi.useFakeTimers({ now: demoNow, toFake: ['Date'], shouldAdvanceTime: true })
    const open = (before?: OpenOptions['before']) => openPage(`/${address}`, { as, platform: createPlatform({ now: demoNow }), before })
    const expectedLines = linesOf(await open())
    let reconnect = () => {}
    const screen = await open(({ cut }) => (reconnect = cut()))
    reconnect()
    const retryButton = screen.queryAll('button').find(({ textContent }) => textContent!.includes('点击重试'))
    if (retryButton) await screen.tap(retryButton)
    else bus.emit('netWorkStatusChange', true)
    await screen.settle()
    const shown = linesOf(screen)
    expect(expectedLines.filter((line) => !shown.includes(line))).toEqual([])
  })
}
