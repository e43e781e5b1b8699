import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import * as sharedPictures from '@/core/pictures'
import { demoPictures, inLarge } from '~platform/demoPictures'
import { lifeServices } from '~platform/domains/life/records/services'
import { takeoutGoods } from '~platform/domains/takeout/records/goods'
import { createPlatform } from '~platform/index'

const hasNoFile = (path: string) => !existsSync(join('public', path))

test('every shared picture has its file', () => {
  expect(Object.values(sharedPictures).filter((shared) => typeof shared === 'string' && hasNoFile(shared))).toEqual([])
})

test('every demo picture has its file', () => {
  const { goods, goodsViews, goodsInColours, ...others } = demoPictures
  const paths = [goods, goodsViews, goodsInColours, others].flatMap((lists) => Object.values(lists).flat(2))
  expect(paths.filter(hasNoFile)).toEqual([])
})

test('every dish and service has its picture, and a large one for its own page', () => {
  const { db, close } = createPlatform()
  const paths = [...db(takeoutGoods).list(), ...db(lifeServices).list()].flatMap(({ pic }) => [pic, inLarge(pic)])
  close()
  expect([...new Set(paths)].filter(hasNoFile)).toEqual([])
})

test('every picture that the code names has its file', () => {
  const sources = ['src', 'platform'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.(vue|ts|css)$/.test(name) && !name.endsWith('.test.ts'))
      .map((name) => join(folder, name)),
  )
  const missing = sources.flatMap((file) => {
    const named = readFileSync(file, 'utf8').match(/\/static\/[\w/-]+ ?\.(?:png|jpg)/g) ?? []
    return named.filter(hasNoFile).map((path) => `${file}: ${path}`)
  })
  expect(missing).toEqual([])
})
