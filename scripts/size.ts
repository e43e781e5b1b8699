/**
 * npm run size [-- 120]: builds the app in memory and adds up the gzipped size of the web page, scripts and styles that the home
 * tab needs. Fails above the limit in KB.
 */
import { gzipSync } from 'node:zlib'
import { build, type Rolldown } from 'vite'
import { root } from './areas'

const limit = Number(process.argv[2] ?? 120)
if (!(limit > 0)) {
  console.error('Usage: npm run size [-- KB]')
  process.exit(2)
}

const { output } = (await build({
  root,
  logLevel: 'warn',
  build: { write: false, reportCompressedSize: false },
})) as Rolldown.RolldownOutput
const files = new Map(output.map((file) => [file.fileName, file]))

const needed = new Set<string>()
function need(name: string) {
  const file = files.get(name)
  if (!file || needed.has(name)) return
  needed.add(name)
  if (file.type !== 'chunk') return
  file.imports.forEach(need)
  file.viteMetadata?.importedCss.forEach(need)
}
for (const file of output) if (file.fileName === 'index.html' || (file.type === 'chunk' && file.isEntry)) need(file.fileName)

const sizes = [...needed].map((name) => {
  const file = files.get(name)!
  return { name, kb: gzipSync(file.type === 'chunk' ? file.code : file.source).length / 1000 }
})
const total = sizes.reduce((sum, { kb }) => sum + kb, 0)
for (const { name, kb } of sizes.sort((a, b) => b.kb - a.kb)) console.log(`${kb.toFixed(1).padStart(7)} KB  ${name}`)
console.log(`${total.toFixed(1).padStart(7)} KB of ${limit} KB for the first screen`)
process.exitCode = total > limit ? 1 : 0
