import { randomUUID } from 'node:crypto'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import path from 'node:path'
import type { Duplex } from 'node:stream'
import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { runnerImport, type Connect, type Plugin, type PreviewServer } from 'vite'
import { WebSocketServer, type WebSocket } from 'ws'
import type { Platform } from './platform'

const source = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** The platform's files are loaded at the start, not imported: so an edit of them does not restart a running server. */
async function loadPlatform(root: string) {
  const { module } = await runnerImport<typeof import('./index')>(source('./index.ts'), {
    configFile: false,
    root,
    logLevel: 'error',
    resolve: { alias: { '~platform': source('.') } },
  })
  return module
}

/** A browser is known by a cookie, which it gets with its first reply. */
function findDevice({ headers }: IncomingMessage, response: ServerResponse): string {
  const [, known] = headers.cookie?.match(/\borvane_device=([\w-]+)/) ?? []
  const device = known ?? randomUUID()
  if (!known) response.setHeader('Set-Cookie', `orvane_device=${device}; Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax`)
  return device
}

const pathOf = ({ url = '/' }: IncomingMessage) => url.replace(/\?.*/, '')

/** A faulty rule must not end the whole server. */
function guarded(action: () => void) {
  try {
    action()
  } catch (error) {
    console.error('[platform]', error)
  }
}

function serveMessages(platform: Platform, line: WebSocket) {
  const end = platform.connect({ send: (text) => line.send(text), close: () => line.close() })
  line.on('message', (data) => guarded(() => end.receive(String(data))))
  line.on('close', () => end.closed())
  line.on('error', () => line.terminate())
}

function servePictures({ livePictures }: Platform, line: WebSocket, path: string) {
  const end = livePictures.connect(path, {
    send: (bytes) => line.send(bytes),
    waiting: () => line.bufferedAmount,
    close: (code, reason) => line.close(code, reason),
  })
  line.on('message', (data, isBinary) => isBinary && guarded(() => end?.receive(data as Buffer)))
  line.on('close', () => end?.closed())
  line.on('error', () => line.terminate())
}

interface Host {
  config: { root: string }
  httpServer: unknown
  middlewares: Connect.Server
}

async function servePlatform({ config, httpServer, middlewares }: Host) {
  const server = httpServer as Server | null
  const { createPlatform, isPlatformPath, addresses, demoAccounts, demoPassword } = await loadPlatform(config.root)
  // Outside of the project, all of whose files the dev server shows: an uploaded page would run there as one of the app.
  const uploadsFolder = mkdtempSync(path.join(tmpdir(), 'orvane-uploads-'))
  const platform = createPlatform({
    uploadsFolder,
    log: (text) => console.log(`[platform] ${text}`),
  })

  const answer = getRequestListener(
    (request, { incoming, outgoing }) => platform.fetch(request, findDevice(incoming as IncomingMessage, outgoing as ServerResponse)),
    { overrideGlobalObjects: false },
  )
  middlewares.use((request, response, next) => {
    if (isPlatformPath(pathOf(request))) void answer(request, response)
    else next()
  })

  const sockets = new WebSocketServer({ noServer: true, maxPayload: 1024 * 1024 })
  server?.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const path = pathOf(request)
    const serve = path === addresses.socket ? serveMessages : path.startsWith(`${addresses.livePictures}/`) ? servePictures : undefined
    // Other connections are Vite's own.
    if (serve) sockets.handleUpgrade(request, socket, head, (line) => serve(platform, line, path))
  })

  server?.once('listening', () => {
    const { port } = server.address() as AddressInfo
    const accounts = demoAccounts.map(({ phone, about }) => `    ${phone}  ${about}`)
    console.log([`  本地平台 http://localhost:${port}${addresses.api}`, `  演示账号（密码 ${demoPassword}）`, ...accounts].join('\n'))
  })
  server?.once('close', () => {
    platform.close()
    rmSync(uploadsFolder, { recursive: true, force: true })
  })
  return platform
}

/** Files that only demo records name. */
const DEMO_FILES = 'static/demo'

/** They are no part of the built app, so they come from the project. */
function serveDemoFiles({ config, middlewares }: PreviewServer) {
  const files = new Hono().use(serveStatic({ root: config.publicDir }))
  const answer = getRequestListener(files.fetch, { overrideGlobalObjects: false })
  middlewares.use((request, response, next) => {
    if (pathOf(request).startsWith(`/${DEMO_FILES}/`)) void answer(request, response)
    else next()
  })
}

/** Only a page that says so plays pay apps, WeChat and scanners for the platform (`src/app/standIns.ts`). */
const markPage = (html: string) => html.replace('<html', '<html data-platform="local"')

/** For whoever starts the server in a process of their own. */
export interface PlatformApi {
  platform?: Platform
}

/** Serves the local platform beside the app, in the same process and on the same port. */
export const localPlatform = (api: PlatformApi = {}): Plugin<PlatformApi> => ({
  name: 'local-platform',
  api,
  async configureServer(server) {
    api.platform = await servePlatform(server)
  },
  transformIndexHtml: (html, { server }) => (server ? markPage(html) : html),
  async configurePreviewServer(server) {
    api.platform = await servePlatform(server)
    serveDemoFiles(server)
    const { root, build } = server.config
    // By then every address without a file of its own leads to the app's page.
    return () =>
      server.middlewares.use((request, response, next) => {
        if (pathOf(request) !== '/index.html') return next()
        response.setHeader('Content-Type', 'text/html; charset=utf-8')
        response.end(markPage(readFileSync(path.resolve(root, build.outDir, 'index.html'), 'utf8')))
      })
  },
  writeBundle: ({ dir }) => rmSync(path.join(dir!, DEMO_FILES), { recursive: true, force: true }),
})
