import type { Plugin } from 'vite'

const HELPER = '\0vite/preload-helper.js'
const NAME = 'export const __vitePreload ='

/**
 * Many browsers never retry a module that failed to load. So the scripts behind an `import()` of the built app are fetched first,
 * and only imported, from the browser's cache, once all of them have arrived.
 */
export const prefetchImports = (): Plugin => ({
  name: 'prefetch-imports',
  apply: 'build',
  config: () => ({
    // Vite gives an empty list for a chunk without dependencies, although the chunk itself has to be fetched.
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
  // The browser counts an HTML page served in place of a stylesheet as loaded. Only fetching it reveals the error.
  const styled = fetchAll(styles).then(() => load(async () => {}, styles))
  return Promise.all([fetchAll(scripts), styled]).then(() => load(module, files))
}`
  },
})
