import type { Plugin } from 'vite'

const HELPER = '\0vite/preload-helper.js'
const NAME = 'export const __vitePreload ='

/**
 * Many browsers never ask again for a module that failed to load. So the scripts that an `import()` of the built app needs
 * are fetched first, and imported from the browser's cache once all of them have come.
 */
export const wholeImports = (): Plugin => ({
  name: 'whole-imports',
  apply: 'build',
  config: () => ({
    // Vite doesn't name a file that needs no other.
    build: {
      modulePreload: { resolveDependencies: (file, others, { hostType }) => (hostType === 'js' && !others.length ? [file] : others) },
    },
  }),
  transform(code, id) {
    if (id !== HELPER) return
    if (!code.includes(NAME)) this.error('Vite has another way to load files.')
    return `import { fetchScripts } from '@/app/fetchScripts'
${code.replace(NAME, 'const load =')}
export const __vitePreload = (module, files = []) => {
  const scripts = files.filter((file) => file.endsWith('.js'))
  const styles = files.filter((file) => !scripts.includes(file))
  const fetchAll = (files) => fetchScripts(files.map((file) => assetsURL(file)))
  // A start page in place of a style counts as loaded: only the fetch tells.
  const styled = fetchAll(styles).then(() => load(async () => {}, styles))
  return Promise.all([fetchAll(scripts), styled]).then(() => load(module, files))
}`
  },
})
