/*
 * Runs `uploadShortVideoFile` against a stubbed `fetch` and checks the address and form field it
 * sends.
 */
import { expect, test, vi } from 'vitest'
import { appSettings } from '@/core/settings'
import { uploadShortVideoFile } from './shortVideos'

test('uploads a video file to the endpoint of its record, with the URL that publishing returned', async () => {
  // The reply names a different file than the record does, so the check below fails if the wrong
  // URL is sent.
  const send = vi.fn(async (_url: string, _init: RequestInit) => Response.json({ code: 200, data: { url: '/uploads/a.mp4' } }))
  vi.stubGlobal('fetch', send)
  await uploadShortVideoFile({ id: 61, videoUrl: '/uploads/named.mp4' }, new Blob(['film'], { type: 'video/mp4' }))
  const [url, { body }] = send.mock.lastCall!
  expect([url, (body as FormData).get('url')]).toEqual([`${appSettings.baseUrl}/live/video/file/upload/61`, '/uploads/named.mp4'])
})
