import { build, type Plugin, type ResolvedConfig, type Rollup } from 'vite'

const TAG = /<script [^>]*src="\/src\/app\/early\.ts"><\/script>/

/** The script and the little that it uses of the app, in one piece. */
async function compile({ root, mode, resolve, build: { target } }: ResolvedConfig): Promise<string> {
  const { output } = (await build({
    root,
    mode,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    resolve: { alias: resolve.alias },
    build: {
      write: false,
      target,
      rolldownOptions: { input: 'src/app/early.ts', output: { format: 'iife' } },
    },
  })) as Rollup.RollupOutput
  return output[0].code.trim().replaceAll('</script', '<\\/script')
}

/** Writes `src/app/early.ts` into the built page, where it runs without waiting for a file. The dev server serves it as it is. */
export function earlyScript(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'early-script',
    apply: 'build',
    configResolved: (resolved) => {
      config = resolved
    },
    transformIndexHtml: {
      order: 'post',
      async handler(html, { bundle = {} }) {
        const pageTable = Object.values(bundle).find(({ name }) => name === 'pageTable')
        if (!pageTable || !TAG.test(html)) throw new Error('The page has no place for the early script, or the app no table of pages.')
        const script = `<script data-page-table="${config.base}${pageTable.fileName}">${await compile(config)}</script>`
        return html.replace(TAG, () => script)
      },
    },
  }
}
