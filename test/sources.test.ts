/**
 * Finds mistakes in the sources that the compiler doesn't see, and that would otherwise only show when every button is tapped.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { findRoute } from '@/app/routes'
import { root, sourceFiles } from '../scripts/areas'

const sources = sourceFiles(['src'])
  .filter(({ file }) => !file.endsWith('.test.ts'))
  .map(({ file }) => ({ file, text: readFileSync(`${root}/${file}`, 'utf8') }))

/** The car dealers' application opens the map with this name, which is not a route. */
const names = ['/pagesA/usedCar/applyStore']

const ADDRESS = /['"`](\/pagesA?(?:\/\w+)+)(?=['"`?])/g

test('every route named in the app is in the route table', () => {
  const dead = sources.flatMap(({ file, text }) =>
    [...text.matchAll(ADDRESS)].flatMap(([, address = '']) => (findRoute(address) || names.includes(address) ? [] : `${file}: ${address}`)),
  )
  expect(dead).toEqual([])
})

const kebab = (name: string) => name.replace(/\B[A-Z]/g, '-$&').toLowerCase()

test('every Vant component is imported with its styles', () => {
  const bare = sources.flatMap(({ file, text }) =>
    [...text.matchAll(/import \{([^}]*)\} from 'vant'/g)]
      .flatMap(([, names = '']) => names.split(',').map((name) => name.trim()))
      .filter((name) => name && !name.startsWith('type '))
      .filter((name) => !['style/index', 'index.css'].some((styles) => text.includes(`'vant/es/${kebab(name)}/${styles}'`)))
      .map((name) => `${file}: ${name}`),
  )
  expect(bare).toEqual([])
})

test("no page loads Vant's icon font of 28 KB", () => {
  const heavy = sources.flatMap(({ file, text }) =>
    [...text.matchAll(/'(vant\/es\/[\w-]+\/style\/index)'/g)]
      .filter(([, styles]) => readFileSync(`${root}/node_modules/${styles}.mjs`, 'utf8').includes('/icon/index.css'))
      .map(([, styles]) => `${file}: ${styles}`),
  )
  expect(heavy).toEqual([])
})

test('the name of a form row matches the field it fills, so that errors appear in the right row', () => {
  const strays = sources.flatMap(({ file, text }) =>
    [...text.matchAll(/v-model="[\w.]*\.(\w+)"[^<>]*?\sname="([a-z]\w*)"/g)]
      .filter(([, filled, name]) => filled !== name)
      .map(([row]) => `${file}: ${row}`),
  )
  expect(strays).toEqual([])
})
