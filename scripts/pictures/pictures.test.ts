/*
 * Checks that the pictures and videos the program refers to are present under `public`. Three
 * sources are searched: the exported strings of the shared pictures module, the records of a
 * freshly created demo platform, and the text of the source files. Each test collects the paths
 * that have no file and compares that list with an empty one, so a failure prints the paths
 * themselves.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import * as sharedPictures from '@/core/pictures'
import { demoPictures, largePicturePath } from '~platform/demoPictures'
import { cars } from '~platform/domains/cars/records/cars'
import { stores } from '~platform/domains/cars/records/stores'
import { allListings } from '~platform/domains/housing/records/listings'
import { lifeServices } from '~platform/domains/life/records/services'
import { lifeShops } from '~platform/domains/life/records/shops'
import { videos } from '~platform/domains/live/records/videos'
import { moments } from '~platform/domains/people/moments/records'
import { takeoutGoods } from '~platform/domains/takeout/records/goods'
import { takeoutShops } from '~platform/domains/takeout/records/shops'
import { createPlatform } from '~platform/index'

/**
 * Resolved against the working directory, so the tests must run from the project root. `join`
 * absorbs the leading slash of a path.
 */
const hasNoFile = (path: string) => !existsSync(join('public', path))

test('every shared picture exists', () => {
  expect(Object.values(sharedPictures).filter((shared) => typeof shared === 'string' && hasNoFile(shared))).toEqual([])
})

/** All paths of pictures and videos anywhere in a value. */
const filesIn = (value: unknown) => [...new Set(JSON.stringify(value).match(/\/static\/[\w/-]+\.(?:png|jpg|mp4)/g))]

test('every picture of the demo records exists, and each dish and service has a large one for its detail page', () => {
  const { db, close } = createPlatform()
  const goods = [...db(takeoutGoods).list(), ...db(lifeServices).list()]
  const others = [db(takeoutShops), db(lifeShops), db(cars), db(stores), db(videos), db(moments)].map((rows) => rows.list())
  const paths = filesIn([demoPictures, goods, goods.map(({ pic }) => largePicturePath(pic)), others, allListings(db)])
  close()
  // Guards the next check: if the pattern or the records yielded nothing, an empty list would pass
  // it.
  expect(paths.length).toBeGreaterThan(1000)
  expect(paths.filter(hasNoFile)).toEqual([])
})

test('every picture named in the code exists', () => {
  const sources = ['src', 'platform'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.(vue|ts|css)$/.test(name) && !name.endsWith('.test.ts'))
      .map((name) => join(folder, name)),
  )
  const missing = sources.flatMap((file) => {
    // Only literal paths match. One built with `${…}` is passed over, because `$` and braces are
    // outside the character class.
    const named = readFileSync(file, 'utf8').match(/\/static\/[\w/-]+ ?\.(?:png|jpg)/g) ?? []
    return named.filter(hasNoFile).map((path) => `${file}: ${path}`)
  })
  expect(missing).toEqual([])
})
