/** What the compiler does not see in the sources, and a person would find only by tapping everything. */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { findRoute } from '@/app/routes'
import { root, sourceFiles } from '../scripts/areas'

const sources = sourceFiles(['src'])
  .filter(({ file }) => !file.endsWith('.test.ts'))
  .map(({ file }) => ({ file, text: readFileSync(`${root}/${file}`, 'utf8') }))

/** What the car dealers' application calls itself when it opens the map: a name, not an address. */
const names = ['/pagesA/usedCar/applyStore']

const ADDRESS = /['"`](\/pagesA?(?:\/\w+)+)(?=['"`?])/g

test('every address that the app names has a page in the table: else its button is dead', () => {
  const dead = sources.flatMap(({ file, text }) =>
    [...text.matchAll(ADDRESS)].flatMap(([, address = '']) => (findRoute(address) || names.includes(address) ? [] : `${file}: ${address}`)),
  )
  expect(dead).toEqual([])
})

const kebab = (name: string) => name.replace(/\B[A-Z]/g, '-$&').toLowerCase()

test('every part of Vant comes with its styles: else it looks right only after another page has brought them', () => {
  const bare = sources.flatMap(({ file, text }) =>
    [...text.matchAll(/import \{([^}]*)\} from 'vant'/g)]
      .flatMap(([, names = '']) => names.split(',').map((name) => name.trim()))
      .filter((name) => name && !name.startsWith('type '))
      .filter((name) => !['style/index', 'index.css'].some((styles) => text.includes(`'vant/es/${kebab(name)}/${styles}'`)))
      .map((name) => `${file}: ${name}`),
  )
  expect(bare).toEqual([])
})

test("no page waits for Vant's icon font of 28 KB: our own icons and stars stand in components/", () => {
  const heavy = sources.flatMap(({ file, text }) =>
    [...text.matchAll(/'(vant\/es\/[\w-]+\/style\/index)'/g)]
      .filter(([, styles]) => readFileSync(`${root}/node_modules/${styles}.mjs`, 'utf8').includes('/icon/index.css'))
      .map(([, styles]) => `${file}: ${styles}`),
  )
  expect(heavy).toEqual([])
})

test('a row of a form is named after the field that it fills: else a fault is shown beside another row', () => {
  const strays = sources.flatMap(({ file, text }) =>
    [...text.matchAll(/v-model="[\w.]*\.(\w+)"[^<>]*?\sname="([a-z]\w*)"/g)]
      .filter(([, filled, name]) => filled !== name)
      .map(([row]) => `${file}: ${row}`),
  )
  expect(strays).toEqual([])
})
