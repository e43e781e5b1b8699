/** The areas that checks and tests can be limited to: a folder of pages, or a layer of the code. */
import { existsSync, readdirSync, statSync } from 'node:fs'
import path from 'node:path'

export const root = path.resolve(import.meta.dirname, '..')

// Hides Vite's warning that it can't load this configuration natively: Node 20 can't read TypeScript itself.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true'

const layers: Record<string, string[]> = {
  kit: ['src/kit'],
  core: ['src/core'],
  api: ['src/api'],
  components: ['src/components'],
  app: ['src/app', 'src/main.ts'],
  platform: ['platform'],
  test: ['test'],
  scripts: ['scripts'],
}

const pageRoots = ['src/pages', 'src/pagesA']

/** The folders and files of an area, relative to the project root. A path is used as it is. */
export function placesOf(area: string): string[] {
  const name = area.replace(/\/+$/, '')
  const places = layers[name] ?? (existsSync(path.join(root, name)) ? [name] : pageRoots.map((pages) => `${pages}/${name}`))
  return places.filter((place) => existsSync(path.join(root, place)))
}

export const pageAreas = (): string[] => [
  ...new Set(pageRoots.flatMap((pages) => (existsSync(path.join(root, pages)) ? readdirSync(path.join(root, pages)) : []))),
]

/** All TypeScript and Vue files in the given places, with their sizes. */
export function sourceFiles(places: string[]): { file: string; size: number }[] {
  return places.flatMap((place) => {
    const full = path.join(root, place)
    const stat = statSync(full, { throwIfNoEntry: false })
    if (stat?.isDirectory()) return sourceFiles(readdirSync(full).map((name) => `${place}/${name}`))
    return stat && /\.(ts|vue)$/.test(place) ? [{ file: place, size: stat.size }] : []
  })
}
