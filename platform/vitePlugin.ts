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

/** Loads the platform at runtime instead of importing it, so that editing its files doesn't restart a running dev server. */
async function loadPlatform(root: string) {
  const { module } = await runnerImport<typeof import('./index')>(source('./index.ts'), {
    configFile: false,
    root,
    logLevel: 'error',
    resolve: { alias: { '~platform': source('.') } },
  })
  return module
}

/** Identifies a browser by a cookie, which is set with the first reply. */
function findDevice({ headers }: IncomingMessage, response: ServerResponse): string {
  const [, known] = headers.cookie?.match(/\borvane_device=([\w-]+)/) ?? []
  const device = known ?? randomUUID()
  if (!known) response.setHeader('Set-Cookie', `orvane_device=${device}; Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax`)
  return device
}

const pathOf = ({ url = '/' }: IncomingMessage) => url.replace(/\?.*/, '')

/** Logs errors, so that a faulty message handler doesn't end the whole server. */
function runSafely(action: () => void) {
  try {
    action()
  } catch (error) {
    console.error('[platform]', error)
  }
}

function serveMessages(platform: Platform, socket: WebSocket) {
  const connection = platform.connect({ send: (text) => socket.send(text), close: () => socket.close() })
  socket.on('message', (data) => runSafely(() => connection.onMessage(String(data))))
  socket.on('close', () => connection.onClose())
  socket.on('error', () => socket.terminate())
}

function serveVideo({ liveVideo }: Platform, socket: WebSocket, path: string) {
  const end = liveVideo.connect(path, {
    send: (bytes) => socket.send(bytes),
    unsentBytes: () => socket.bufferedAmount,
    close: (code, reason) => socket.close(code, reason),
  })
  socket.on('message', (data, isBinary) => isBinary && runSafely(() => end?.onMessage(data as Buffer)))
  socket.on('close', () => end?.onClose())
  socket.on('error', () => socket.terminate())
}

interface Host {
  config: { root: string }
  httpServer: unknown
  middlewares: Connect.Server
}

async function servePlatform({ config, httpServer, middlewares }: Host) {
  const server = httpServer as Server | null
  const { createPlatform, isPlatformPath, addresses, demoAccounts, demoPassword } = await loadPlatform(config.root)
  // Outside the project, because the dev server serves every file in it: an uploaded page would run as part of the app.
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
    const serve = path === addresses.socket ? serveMessages : path.startsWith(`${addresses.liveVideo}/`) ? serveVideo : undefined
    // All other WebSocket connections belong to Vite.
    if (serve) sockets.handleUpgrade(request, socket, head, (webSocket) => serve(platform, webSocket, path))
  })

  server?.once('listening', () => {
    const { port } = server.address() as AddressInfo
    const accounts = demoAccounts.map(({ phone, about }) => `    ${phone}  ${about}`)
    console.log(
      [`  Local platform: http://localhost:${port}${addresses.api}`, `  Demo accounts (password ${demoPassword}):`, ...accounts].join('\n'),
    )
  })
  server?.once('close', () => {
    platform.close()
    rmSync(uploadsFolder, { recursive: true, force: true })
  })
  return platform
}

/** Files that only demo records use. */
const DEMO_FILES = 'static/demo'

/** The build leaves these files out, so the preview server reads them from the project. */
function serveDemoFiles({ config, middlewares }: PreviewServer) {
  const files = new Hono().use(serveStatic({ root: config.publicDir }))
  const answer = getRequestListener(files.fetch, { overrideGlobalObjects: false })
  middlewares.use((request, response, next) => {
    if (pathOf(request).startsWith(`/${DEMO_FILES}/`)) void answer(request, response)
    else next()
  })
}

/**
 * Marks the page as served by the local platform. Only then does the app simulate payment apps, WeChat and scanners
 * (`src/app/simulatedApps.ts`).
 */
const markPage = (html: string) => html.replace('<html', '<html data-platform="local"')

/** Lets a script that starts the server reach its platform. */
export interface PlatformApi {
  platform?: Platform
}

/** Serves the local platform together with the app, in the same process and on the same port. */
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
    // Runs after Vite has rewritten every path without a file to "/index.html".
    return () =>
      server.middlewares.use((request, response, next) => {
        if (pathOf(request) !== '/index.html') return next()
        response.setHeader('Content-Type', 'text/html; charset=utf-8')
        response.end(markPage(readFileSync(path.resolve(root, build.outDir, 'index.html'), 'utf8')))
      })
  },
  writeBundle: ({ dir }) => rmSync(path.join(dir!, DEMO_FILES), { recursive: true, force: true }),
})
