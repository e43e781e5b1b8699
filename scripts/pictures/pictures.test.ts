import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import * as sharedPictures from '@/core/pictures'
import { demoPictures } from '~platform/demoPictures'

const hasNoFile = (path: string) => !existsSync(join('public', path))

test('every shared picture has its file', () => {
  expect(Object.values(sharedPictures).filter((shared) => typeof shared === 'string' && hasNoFile(shared))).toEqual([])
})

test('every demo picture has its file', () => {
  const { goods, goodsViews, goodsInColours, ...others } = demoPictures
  const paths = [goods, goodsViews, goodsInColours, others].flatMap((lists) => Object.values(lists).flat(2))
  expect(paths.filter(hasNoFile)).toEqual([])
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
