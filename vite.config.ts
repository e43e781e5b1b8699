import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { localPlatform } from './platform/vitePlugin.ts'
import { compileHint } from './scripts/compileHint.ts'
import { earlyScript } from './scripts/earlyScript.ts'
import { rpxUnits } from './scripts/rpxUnits.ts'
import { prefetchImports } from './scripts/prefetchImports.ts'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export const alias = {
  '@': folder('./src'),
  '~platform': folder('./platform'),
  '~test': folder('./test'),
}

const pageCount = readdirSync(folder('./src'), { recursive: true, encoding: 'utf8' }).filter(
  (file) => /^pagesA?[\\/].*\.vue$/.test(file) && !/[\\/]parts[\\/]/.test(file),
).length

export default defineConfig({
  plugins: [
    // Otherwise, each picture of `public` that several pages show would become a script that only contains its address.
    vue({ template: { transformAssetUrls: { includeAbsolute: false } } }),
    localPlatform(),
    earlyScript(),
    prefetchImports(),
    compileHint(),
  ],
  resolve: { alias },
  css: { postcss: { plugins: [rpxUnits()] } },
  // Dependencies listed here are prepared once, and not again whenever a page is the first to need one.
  optimizeDeps: {
    include: [
      'vue',
      'pinia',
      'vant',
      'vant/es/*/style/index',
      'big.js',
      'dayjs',
      'dayjs/plugin/utc',
      'dompurify',
      'hls.js/light',
      'jsqr',
      'leaflet',
      'mediabunny',
      'mpegts.js',
      'qrcode',
      'svga',
      'uplot',
    ],
  },
  // Test runs write builds and screenshots to .cache, which must not reload open pages.
  server: { host: '127.0.0.1', port: 5173, watch: { ignored: ['**/.cache/**'] } },
  // Without CORS, as its `Vary: Origin` would keep the browser from reusing cached scripts (see `scripts/prefetchImports.ts`).
  preview: { host: '127.0.0.1', port: 5173, cors: false, headers: { 'Cache-Control': 'max-age=60' } },
  build: {
    // The oldest browsers that README.md promises to support.
    target: ['chrome105', 'safari16.0'],
    chunkSizeWarningLimit: 700,
    rolldownOptions: {
      // The player of gift animations uses `eval` in browsers without workers. How long each plugin took is no warning.
      checks: { eval: false, bundlerTimings: false },
      output: {
        // Requests are slow on a phone's connection, so what many pages share is in one file. What few pages share stays
        // separate: with one file per folder, each page would load the rest of the folder and all its imports.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 3 },
            // Every page after the first waits for this file, so it only contains what at least one page in twenty uses. Large
            // modules, such as the map, are left to the pages that need them.
            {
              name: 'common',
              test: /[\\/](node_modules|src[\\/](app|components|api|core|kit))[\\/]/,
              minShareCount: Math.max(4, Math.ceil(pageCount / 20)),
              maxModuleSize: 50_000,
              priority: 2,
            },
          ],
        },
      },
    },
  },
})
