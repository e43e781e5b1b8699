/** The areas by which the checks can be run: a folder of pages, or a layer of the house. */
import { existsSync, readdirSync, statSync } from 'node:fs'
import path from 'node:path'

export const root = path.resolve(import.meta.dirname, '..')

// The configuration stays bundled: Node 20 reads no TypeScript by itself.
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

/** The folders and files of an area, from the project's folder on. A path is taken as it is. */
export function placesOf(area: string): string[] {
  const name = area.replace(/\/+$/, '')
  const places = layers[name] ?? (name.includes('/') ? [name] : pageRoots.map((pages) => `${pages}/${name}`))
  return places.filter((place) => existsSync(path.join(root, place)))
}

export const pageAreas = (): string[] => [
  ...new Set(pageRoots.flatMap((pages) => (existsSync(path.join(root, pages)) ? readdirSync(path.join(root, pages)) : []))),
]

/** Every TypeScript and Vue file of the given places, with its size. */
export function sourceFiles(places: string[]): { file: string; size: number }[] {
  return places.flatMap((place) => {
    const full = path.join(root, place)
    const stat = statSync(full, { throwIfNoEntry: false })
    if (stat?.isDirectory()) return sourceFiles(readdirSync(full).map((name) => `${place}/${name}`))
    return stat && /\.(ts|vue)$/.test(place) ? [{ file: place, size: stat.size }] : []
  })
}
