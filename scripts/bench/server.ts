/** Serves the built app and the bare page, compressed as on any real web server. */
import { existsSync, readFileSync, rmSync } from 'node:fs'
import path from 'node:path'
import { gzipSync } from 'node:zlib'
import vue from '@vitejs/plugin-vue'
import { build, preview, type Plugin } from 'vite'
import { freePort } from '../../test/e2e/browser'
import { root } from '../areas'

const types: Record<string, string> = { '.html': 'text/html', '.js': 'text/javascript', '.css': 'text/css' }

/** Sends pages, scripts and styles with gzip, which `vite preview` doesn't do. */
function compressFiles(folder: string): Plugin {
  const compressed = new Map<string, Buffer>()
  return {
    name: 'compress-files',
    configurePreviewServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        const { pathname } = new URL(request.url ?? '/', 'http://server')
        const file = path.join(folder, path.extname(pathname) ? pathname : `${pathname.startsWith('/bare') ? 'bare' : ''}/index.html`)
        const type = types[path.extname(file)]
        if (request.method !== 'GET' || !type || !existsSync(file)) return next()
        const body = compressed.get(file) ?? gzipSync(readFileSync(file))
        compressed.set(file, body)
        response.writeHead(200, {
          'Content-Type': `${type}; charset=utf-8`,
          'Content-Encoding': 'gzip',
          'Content-Length': body.length,
          'Cache-Control': 'max-age=60',
        })
        response.end(body)
      })
    },
  }
}

export async function startServer() {
  const outDir = path.join(root, `.cache/bench-${process.pid}`)
  const shared = { logLevel: 'warn', build: { emptyOutDir: true, reportCompressedSize: false } } as const
  await build({ root, ...shared, build: { ...shared.build, outDir } })
  await build({
    root: path.join(root, 'scripts/bench/bare'),
    configFile: false,
    publicDir: false,
    base: '/bare/',
    plugins: [vue()],
    ...shared,
    build: { ...shared.build, outDir: path.join(outDir, 'bare'), target: 'es2022' },
  })
  const port = await freePort()
  const server = await preview({
    root,
    logLevel: 'warn',
    plugins: [compressFiles(outDir)],
    build: { outDir },
    preview: { port, strictPort: true, host: '127.0.0.1' },
  })
  return {
    address: `http://127.0.0.1:${port}`,
    async close() {
      await server.close()
      rmSync(outDir, { recursive: true, force: true })
    },
  }
}
