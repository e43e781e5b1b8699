import { expect, test, vi } from 'vitest'
import { fetchScripts } from './fetchScripts'

test.each<[string, (init: RequestInit) => Promise<Response>]>([
  ['gets no reply', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['is missing', () => Promise.resolve(Response.json({ error: 'Not Found' }, { status: 404 }))],
  ['hangs', ({ signal }) => new Promise((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason as Error)))],
])('only a script that %s is fetched again, bypassing the browser’s cache', async (how, fail) => {
  vi.useFakeTimers()
  const asked: string[] = []
  let isBroken = true
  vi.stubGlobal('fetch', (path: string, init: RequestInit) => {
    asked.push(`${path} ${init.cache}`)
    return isBroken && path.startsWith('/page') ? fail(init) : Promise.resolve(new Response('export {}'))
  })
  const scripts = [`/page.js?${how}`, `/shared.js?${how}`]
  const failure = expect(fetchScripts(scripts)).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(60_000)
  await failure
  isBroken = false
  await fetchScripts(scripts)
  expect(asked).toEqual([...scripts.map((path) => `${path} default`), `${scripts[0]} reload`])
})

test.each([
  ['the start page', 200, 404],
  ['a refusal', 403, 404],
  ['a server error', 502, 502],
  ['a rate limit', 429, 429],
])('%s in place of a script counts as a missing file or as a temporary failure', async (how, status, reportedStatus) => {
  vi.stubGlobal('fetch', async () => new Response('<!doctype html>', { status, headers: { 'Content-Type': 'text/html' } }))
  await expect(fetchScripts([`/page.js?${how}`])).rejects.toMatchObject({ status: reportedStatus })
})
