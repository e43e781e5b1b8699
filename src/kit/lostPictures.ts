/**
 * The place of a picture that did not come stays empty, in place of the browser's torn sheet. Once the phone is online
 * again, all of them are asked for anew.
 */
import './lostPictures.css'

export function mendLostPictures() {
  const ending = new AbortController()
  const options = { capture: true, signal: ending.signal }
  const note = ({ type, target }: Event) => target instanceof HTMLImageElement && target.toggleAttribute('data-lost', type === 'error')
  // A window hears of no picture that has loaded.
  document.addEventListener('error', note, options)
  document.addEventListener('load', note, options)
  window.addEventListener(
    'online',
    () => {
      for (const picture of document.querySelectorAll<HTMLImageElement>('img[data-lost]')) picture.setAttribute('src', picture.src)
    },
    options,
  )
  return () => ending.abort()
}
