import { build, type Plugin, type ResolvedConfig, type Rolldown } from 'vite'

const TAG = /<script [^>]*src="\/src\/app\/early\.ts"><\/script>/

/** Bundles the script with the few modules that it imports. */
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
  })) as Rolldown.RolldownOutput
  return output[0].code.trim().replaceAll('</script', '<\\/script')
}

/**
 * Inlines `src/app/early.ts` into the built page, where it runs without waiting for a download. The dev server serves it as a
 * module.
 */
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
        const pageTable = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'pageTable')
        if (!pageTable || !TAG.test(html)) throw new Error('The script tag of early.ts or the page table is missing from the build.')
        const script = `<script data-page-table="${config.base}${pageTable.fileName}">${await compile(config)}</script>`
        return html.replace(TAG, () => script)
      },
    },
  }
}
