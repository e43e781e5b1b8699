import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { localPlatform } from './platform/vitePlugin.ts'
import { compileHint } from './scripts/compileHint.ts'
import { earlyScript } from './scripts/earlyScript.ts'
import { rpxUnits } from './scripts/rpxUnits.ts'
import { wholeImports } from './scripts/wholeImports.ts'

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
    // Else each picture of `public` that several pages show would be a script of its own, which only names its address.
    vue({ template: { transformAssetUrls: { includeAbsolute: false } } }),
    localPlatform(),
    earlyScript(),
    wholeImports(),
    compileHint(),
  ],
  resolve: { alias },
  css: { postcss: { plugins: [rpxUnits()] } },
  // Named here, they are prepared once and not anew whenever a page is the first to need one.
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
  // Builds and pictures of test runs land in .cache: they concern no open page.
  server: { host: '127.0.0.1', port: 5173, watch: { ignored: ['**/.cache/**'] } },
  // Scripts come from the browser's cache (`scripts/wholeImports.ts`), which `Vary: Origin` would keep them from.
  preview: { host: '127.0.0.1', port: 5173, cors: false, headers: { 'Cache-Control': 'max-age=60' } },
  build: {
    // As README.md promises.
    target: ['chrome105', 'safari16.0'],
    chunkSizeWarningLimit: 700,
    rolldownOptions: {
      // The player of gift animations has one, for browsers without workers.
      checks: { eval: false },
      output: {
        // A phone's line answers late: what many pages share comes in one file. What few of them share stays apart, for
        // a file a folder would bring each page the rest of the folder, with all that it imports.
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
          ],
        },
      },
    },
  },
})
