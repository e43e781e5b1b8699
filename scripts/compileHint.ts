import type { Plugin } from 'vite'

/** Nearly all that they hold runs as soon as they are there. */
const files = ['index', 'common']

/** Has the browser compile these files whole while they arrive, and not each function when it is first called. */
export const compileHint = (): Plugin => ({
  name: 'compile-hint',
  apply: 'build',
  generateBundle: {
    // It counts at the very top of a file.
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && files.includes(file.name)) file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
})
