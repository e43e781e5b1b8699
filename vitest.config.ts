import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vitest/config'
import { daytimeZone } from './test/daytime.ts'
import { alias } from './vite.config.ts'

/** Props of an imported type are compiled from another file, whose changes the cache would miss. */
const freshProps: Plugin = {
  name: 'fresh-props',
  configureVitest({ experimental_defineCacheKeyGenerator: defineKey }) {
    defineKey(({ id, sourceCode }) => (/\.vue/.test(id) && /define(Props|Emits)<\s*[A-Z]/.test(sourceCode) ? false : null))
  },
}

const zone = daytimeZone()

export default defineConfig({
  plugins: [vue(), freshProps],
  resolve: {
    alias: [
      ...Object.entries(alias).map(([find, replacement]) => ({ find, replacement })),
      // Node loads Vant as it is, and knows no stylesheets.
      { find: /^vant\/es\/[\w-]+\/style\/index$/, replacement: `${alias['~test']}/noStyles.ts` },
    ],
  },
  test: {
    environment: 'happy-dom',
    // "Etc/GMT-8" lies 8 hours ahead.
    env: { TZ: zone, VITE_HOURS_AHEAD: String(-Number(zone.replace('Etc/GMT', ''))) },
    include: ['{src,platform,test,scripts}/**/*.test.ts'],
    maxWorkers: 6,
    execArgv: [
      `--import=${new URL('test/oneDay.js', import.meta.url).href}`,
      // Since version 25 Node has a localStorage of its own, which would hide the browser's.
      ...(process.allowedNodeEnvironmentFlags.has('--webstorage') ? ['--no-webstorage'] : []),
    ],
    // The first page of a file compiles what it needs, which takes long on a busy machine.
    testTimeout: 60_000,
    // Modules stay compiled from one run to the next: half the time of a short run.
    experimental: { fsModuleCache: true, fsModuleCachePath: '.cache/vitest' },
  },
})
