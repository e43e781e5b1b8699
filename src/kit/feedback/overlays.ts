/** Layers that cover the whole app and resolve with an answer: dialogs, sheets, the scan view. */
import { h, render, type Component } from 'vue'

interface Overlay {
  /** Called by the back key; undefined for a layer that only its own buttons can close. */
  dismiss: (() => void) | undefined
  remove: () => void
}

let shownOverlays: Overlay[] = []

/**
 * Shows a component until it emits `answer`. Dismissing it (back key, tap beside the panel, Escape) resolves with
 * `answerOnDismiss`. Without that value, only a button can close the layer.
 */
export function openOverlay<Answer>(component: Component, props: object, answerOnDismiss?: Answer): Promise<Answer> {
  return new Promise((resolve) => {
    const host = document.createElement('div')
    // The layer uses the colours of the page below it.
    host.dataset.route = document.querySelector<HTMLElement>('.page-layer.is-top')?.dataset.route ?? ''
    const settle = (answer: Answer) => {
      if (!shownOverlays.includes(overlay)) return
      shownOverlays = shownOverlays.filter((other) => other !== overlay)
      overlay.remove()
      resolve(answer)
    }
    const dismiss = answerOnDismiss === undefined ? undefined : () => settle(answerOnDismiss)
    const overlay: Overlay = {
      dismiss,
      remove() {
        render(null, host)
        host.remove()
      },
    }
    shownOverlays.push(overlay)
    document.body.append(host)
    render(h(component, { ...props, onAnswer: settle, onDismiss: dismiss }), host)
  })
}

/**
 * For the back key: closes the topmost dialog or sheet. Returns true if one was open, so that the page below stays. A dialog that
 * only its button can close stays open as well.
 */
export function closeTopOverlay(): boolean {
  const top = shownOverlays.at(-1)
  top?.dismiss?.()
  return top !== undefined
}

/** Removes every layer without an answer. */
export function clearOverlays() {
  for (const overlay of shownOverlays) overlay.remove()
  shownOverlays = []
}
