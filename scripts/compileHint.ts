import type { Plugin } from 'vite'

/** The chunks whose functions nearly all run as soon as they are loaded. */
const files = ['index', 'common']

/** Tells the browser to compile these files completely while they download, instead of each function at its first call. */
export const compileHint = (): Plugin => ({
  name: 'compile-hint',
  apply: 'build',
  generateBundle: {
    // The hint only works at the very top of a file.
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && files.includes(file.name)) file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
})
