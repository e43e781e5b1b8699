/**
 * Leaves the place of a picture that failed to load empty, without the browser's broken-image icon. Once the phone is online
 * again, all of them are reloaded.
 */
import './failedImages.css'

export function reloadFailedImages() {
  const ending = new AbortController()
  const options = { capture: true, signal: ending.signal }
  const markFailed = ({ type, target }: Event) =>
    target instanceof HTMLImageElement && target.toggleAttribute('data-lost', type === 'error')
  // The `load` event of a picture never reaches the window.
  document.addEventListener('error', markFailed, options)
  document.addEventListener('load', markFailed, options)
  window.addEventListener(
    'online',
    () => {
      for (const picture of document.querySelectorAll<HTMLImageElement>('img[data-lost]')) picture.setAttribute('src', picture.src)
    },
    options,
  )
  return () => ending.abort()
}
