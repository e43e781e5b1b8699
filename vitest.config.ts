import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vitest/config'
import { daytimeZone } from './test/daytime.ts'
import { alias } from './vite.config.ts'

/**
 * Props with an imported type are compiled from another file, whose changes the cache would miss. So these components aren't
 * cached.
 */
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
      // Node loads Vant directly and can't import stylesheets.
      { find: /^vant\/es\/[\w-]+\/style\/index$/, replacement: `${alias['~test']}/noStyles.ts` },
    ],
  },
  test: {
    environment: 'happy-dom',
    // "Etc/GMT-8" is 8 hours ahead of UTC.
    env: { TZ: zone, VITE_HOURS_AHEAD: String(-Number(zone.replace('Etc/GMT', ''))) },
    include: ['{src,platform,test,scripts}/**/*.test.ts'],
    maxWorkers: 6,
    execArgv: [
      `--import=${new URL('test/oneDay.js', import.meta.url).href}`,
      // Since version 25, Node has its own localStorage, which would hide the browser's.
      ...(process.allowedNodeEnvironmentFlags.has('--webstorage') ? ['--no-webstorage'] : []),
    ],
    // The first page that a test file opens compiles all it needs, which takes long on a busy machine.
    testTimeout: 60_000,
    // Many tests provoke errors, which the app logs. Only the logs of failed tests are of interest.
    silent: 'passed-only',
    // Most tests open whole pages, which takes longer than what Vitest calls slow by default.
    slowTestThreshold: 3_000,
    // Keeps compiled modules between runs, which halves the time of a short run.
    experimental: { fsModuleCache: true, fsModuleCachePath: '.cache/vitest' },
  },
})
