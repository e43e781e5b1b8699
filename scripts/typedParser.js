/**
 * Parses files for ESLint, including Vue files, with the types of the whole project. For TypeScript, a Vue file is only its
 * script. All files share one program; the usual set-up builds a new one for each Vue file.
 */
import path from 'node:path'
import ts from 'typescript'
import { parser as typescript } from 'typescript-eslint'
import * as vue from 'vue-eslint-parser'

/** `npm run check` sets this to a smaller project when it only checks some areas. */
const configFile = process.env.ORVANE_LINT_PROJECT ?? path.resolve(import.meta.dirname, '../tsconfig.json')

class Script {
  /** @param {string} text */
  constructor(text) {
    this.text = text
  }
}

/**
 * Returns the script of a Vue file exactly as the Vue parser passes it on: two scripts are joined, and generics declared.
 * @param {string} file
 */
function scriptOf(file) {
  const scripts = ts.sys.readFile(file)?.match(/^<script[^]*?^<\/script>/gm) ?? []
  const parser = {
    parseForESLint(text, options) {
      if (options.project) throw new Script(text)
      return typescript.parseForESLint(text, options)
    },
  }
  try {
    vue.parseForESLint(scripts.join('\n'), { parser, project: true, sourceType: 'module', filePath: file })
  } catch (found) {
    if (found instanceof Script) return found.text
  }
  return ''
}

function openProject() {
  const vueFiles = [{ extension: 'vue', isMixedContent: true, scriptKind: ts.ScriptKind.Deferred }]
  const config = ts.readConfigFile(configFile, ts.sys.readFile).config
  const { options, fileNames } = ts.parseJsonConfigFileContent(config, ts.sys, path.dirname(configFile), {}, configFile, [], vueFiles)
  const host = ts.createCompilerHost(options)
  host.fileExists = (file) => ts.sys.fileExists(file.replace(/\.vue\.ts$/, '.vue'))
  host.readFile = (file) => (file.endsWith('.vue.ts') ? scriptOf(file.slice(0, -3)) : ts.sys.readFile(file))

  /** @type {Map<string, ts.SourceFile | undefined>} */
  const sources = new Map()
  const readSource = host.getSourceFile
  host.getSourceFile = (file, ...how) => {
    if (!sources.has(file)) sources.set(file, readSource(file, ...how))
    return sources.get(file)
  }

  const files = new Set(fileNames.map((file) => file.replace(/\.vue$/, '.vue.ts')))
  const build = (oldProgram) => ts.createProgram({ rootNames: [...files], options, host, oldProgram })
  let program = build()
  /** Returns a program in which the file has this text: it may differ from the text on disk. */
  return (file, text) => {
    if (program.getSourceFile(file)?.text !== text) {
      files.add(file)
      sources.set(file, ts.createSourceFile(file, text, options.target))
      program = build(program)
    }
    return program
  }
}

/** @type {ReturnType<typeof openProject> | undefined} */
let programWith

export const typedParser = {
  meta: { name: 'orvane-typed-parser' },
  parseForESLint(text, options) {
    // The Vue parser leaves out `project` for expressions in a template, which need no types.
    if (!options.project) return typescript.parseForESLint(text, options)
    programWith ??= openProject()
    const filePath = options.filePath.replace(/\.vue$/, '.vue.ts')
    return typescript.parseForESLint(text, { ...options, filePath, project: undefined, programs: [programWith(filePath, text)] })
  },
}
