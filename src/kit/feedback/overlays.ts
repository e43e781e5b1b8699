/** Layers that lie over the whole app and end with an answer: dialogs, sheets, the scan view. */
import { h, render, type Component } from 'vue'

interface Overlay {
  /** What the back key answers; undefined for a layer that only its own buttons close. */
  dismiss: (() => void) | undefined
  remove: () => void
}

let open: Overlay[] = []

/**
 * Shows a component until it emits `answer`. A dismissal (back key, tap beside the panel, Escape)
 * gives the answer `dismissed`; without one the layer stays until a button closes it.
 */
export function openOverlay<Answer>(component: Component, props: object, dismissed?: Answer): Promise<Answer> {
  return new Promise((resolve) => {
    const host = document.createElement('div')
    // The layer takes the colours of the page below it.
    host.dataset.route = document.querySelector<HTMLElement>('.page-layer.is-top')?.dataset.route ?? ''
    const settle = (answer: Answer) => {
      if (!open.includes(overlay)) return
      open = open.filter((other) => other !== overlay)
      overlay.remove()
      resolve(answer)
    }
    const dismiss = dismissed === undefined ? undefined : () => settle(dismissed)
    const overlay: Overlay = {
      dismiss,
      remove() {
        render(null, host)
        host.remove()
      },
    }
    open.push(overlay)
    document.body.append(host)
    render(h(component, { ...props, onAnswer: settle, onDismiss: dismiss }), host)
  })
}

/**
 * For the back key: closes the topmost dialog or sheet. True when one was open, so the page below
 * has to stay; a dialog that insists on its button stays as well.
 */
export function closeTopOverlay(): boolean {
  const top = open.at(-1)
  top?.dismiss?.()
  return top !== undefined
}

/** Takes every layer away without an answer. */
export function clearOverlays() {
  for (const overlay of open) overlay.remove()
  open = []
}
