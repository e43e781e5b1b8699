import { expect, test } from 'vitest'
import { mendLostPictures } from './lostPictures'

test('a picture that did not come is asked for again once the phone is online, and no other', async () => {
  const end = mendLostPictures()
  document.body.innerHTML = '<img src="/lost.png"><img src="/there.png">'
  const [lost, there] = document.querySelectorAll('img')
  const asked: string[] = []
  for (const picture of [lost!, there!]) {
    new MutationObserver((changes) => changes.forEach(({ attributeName }) => asked.push(`${attributeName} ${picture.src}`))).observe(
      picture,
      {
        attributeFilter: ['src'],
      },
    )
  }

  lost!.dispatchEvent(new Event('error'))
  expect(lost!.hasAttribute('data-lost')).toBe(true)
  window.dispatchEvent(new Event('online'))
  await new Promise((resolve) => setTimeout(resolve))
  expect(asked).toEqual([`src ${lost!.src}`])

  lost!.dispatchEvent(new Event('load'))
  expect(lost!.hasAttribute('data-lost')).toBe(false)
  end()
})
