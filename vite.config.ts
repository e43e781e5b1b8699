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

export default defineConfig({
  plugins: [vue(), localPlatform()],
  resolve: { alias },
  css: { postcss: { plugins: [rpxUnits()] } },
  // Named here, they are prepared once and not anew whenever a page is the first to need one.
  optimizeDeps: {
    include: ['vue', 'pinia', 'vant', 'vant/es/*/style/index', 'big.js', 'dayjs', 'dompurify', 'jsqr', 'leaflet', 'qrcode', 'virtua/vue'],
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
            { name: 'start', tags: ['$initial'], priority: 2 },
            // Used everywhere. Large modules, such as the map, are left to the pages that need them.
            {
              name: 'common',
              test: /[\\/](node_modules|src[\\/](app|components|api|core|kit))[\\/]/,
              minShareCount: 4,
              maxModuleSize: 50_000,
              priority: 1,
            },
            // What few pages share, split by who uses it.
            { name: 'shared', minShareCount: 2, entriesAware: true, entriesAwareMergeThreshold: 80_000 },
          ],
        },
      },
    },
  },
})
