import { expect, test } from 'vitest'
import { reloadFailedImages } from './failedImages'

test('reloads a picture that failed once the phone is online, and no other', async () => {
  const end = reloadFailedImages()
  document.body.innerHTML = '<img src="/lost.png"><img src="/there.png">'
  const [failed, loaded] = document.querySelectorAll('img')
  const reloads: string[] = []
  for (const picture of [failed!, loaded!]) {
    new MutationObserver((changes) => changes.forEach(({ attributeName }) => reloads.push(`${attributeName} ${picture.src}`))).observe(
      picture,
      {
        attributeFilter: ['src'],
      },
    )
  }

  failed!.dispatchEvent(new Event('error'))
  expect(failed!.hasAttribute('data-lost')).toBe(true)
  window.dispatchEvent(new Event('online'))
  await new Promise((resolve) => setTimeout(resolve))
  expect(reloads).toEqual([`src ${failed!.src}`])

  failed!.dispatchEvent(new Event('load'))
  expect(failed!.hasAttribute('data-lost')).toBe(false)
  end()
})
