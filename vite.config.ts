import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { localPlatform } from './platform/vitePlugin.ts'
import { rpxUnits } from './scripts/rpxUnits.ts'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export const alias = {
  '@': folder('./src'),
  '~platform': folder('./platform'),
  '~test': folder('./test'),
}

const pageCount = readdirSync(folder('./src'), { recursive: true, encoding: 'utf8' }).filter(
  (file) => /^pagesA?[\\/].*\.vue$/.test(file) && !/[\\/]parts[\\/]/.test(file),
).length

/** The file for a module that few pages share: one a folder of components, and one an area. */
function subjectOf(id: string): string | null {
  const [, subject, area] = /[\\/]src[\\/](?:components[\\/](\w+)|pagesA?[\\/](\w+)[\\/](?:.*[\\/])?parts)[\\/]/.exec(id) ?? []
  return subject ?? (area ? `${area}-parts` : null)
}

export default defineConfig({
  plugins: [vue(), localPlatform()],
  resolve: { alias },
  css: { postcss: { plugins: [rpxUnits()] } },
  // Named here, they are prepared once and not anew whenever a page is the first to need one.
  optimizeDeps: {
    include: ['vue', 'pinia', 'vant', 'vant/es/*/style/index', 'big.js', 'dayjs', 'dompurify', 'jsqr', 'leaflet', 'qrcode', 'uplot', 'virtua/vue'],
  },
  // Builds and pictures of test runs land in .cache: they concern no open page.
  server: { host: true, port: 5173, watch: { ignored: ['**/.cache/**'] } },
  preview: { host: true, port: 5173 },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 700,
    rolldownOptions: {
      output: {
        // A phone's line answers late, and asks for few files at once: what pages share comes in few of them.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 3 },
            // Every page after the first waits for this file, so it holds only what one page in twenty uses. Large
            // modules, such as the map, are left to the pages that need them.
            {
              name: 'common',
              test: /[\\/](node_modules|src[\\/](app|components|api|core|kit))[\\/]/,
              minShareCount: Math.max(4, Math.ceil(pageCount / 20)),
              maxModuleSize: 50_000,
              priority: 2,
            },
            { name: subjectOf, debugName: 'subjects', minShareCount: 2, priority: 1, includeDependenciesRecursively: false },
          ],
        },
      },
    },
  },
})
