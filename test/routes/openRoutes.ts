import { expect, test } from 'vitest'
import { routes } from '@/app/routes'
import { openPage, type Screen } from '../page'
import { deadButtons } from '../visibleText'

/** "npm test -- takeout" opens the pages of that area alone. */
const areas = process.env.ORVANE_AREAS?.split(',') ?? []

const wanted = routes.map(({ path }) => path).filter((path) => !areas.length || areas.some((area) => `/${path}/`.includes(`/${area}/`)))

const GROUPS = 8

/** A page may show nothing but a picture. */
const isFilled = (screen: Screen) => !!screen.text() || !!screen.query('.page-layer.is-top .page-scroller :is(img, canvas, video)')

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
    }
  })
}
