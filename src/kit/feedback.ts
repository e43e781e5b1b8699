/**
 * Toasts, loading masks, dialogs and action sheets. They cover the whole app, stay open when the page changes and can be called
 * from anywhere.
 */
import { watch } from 'vue'
import ActionSheet from './feedback/ActionSheet.vue'
import ConfirmDialog from './feedback/ConfirmDialog.vue'
import { clearOverlays, openOverlay } from './feedback/overlays'
import './feedback/notices.css'
import { pageSystem } from './nav'

export { closeTopOverlay } from './feedback/overlays'

/**
 * The live region for everything that screen readers should announce. They often miss a region that is added together with its
 * text, so this one exists from the start.
 */
export const notices = document.createElement('div')
notices.setAttribute('role', 'status')
notices.setAttribute('aria-atomic', 'false')
document.body.append(notices)

/** Announces a text to people who use a screen reader, without showing it. */
export function announce(text: string) {
  const line = document.createElement('p')
  line.className = 'only-heard'
  line.textContent = text
  notices.append(line)
  setTimeout(() => line.remove(), 5000)
}

let toastElement: HTMLElement | null = null
let toastTimer: ReturnType<typeof setTimeout> | undefined

function hideToast() {
  clearTimeout(toastTimer)
  toastElement?.remove()
  toastElement = null
}

/**
 * Shows a text for a moment, below a picture if there is one. A new toast replaces the previous one; an empty text changes
 * nothing.
 */
export function toast(text: string | null | undefined, ms = 2000, picture = '') {
  if (!text) return
  hideToast()
  toastElement = document.createElement('div')
  toastElement.className = 'kit-toast'
  toastElement.textContent = text
  if (picture) toastElement.prepend(Object.assign(new Image(), { src: picture, alt: '' }))
  notices.append(toastElement)
  toastTimer = setTimeout(hideToast, ms)
}

let loadingElement: HTMLElement | null = null
/** The texts of all open masks. The latest is shown; the app stays covered until the last mask has ended. */
const maskTexts = new Map<object, string>()

function drawLoading() {
  const text = [...maskTexts.values()].at(-1)
  if (text === undefined) {
    loadingElement?.remove()
    loadingElement = null
    return
  }
  if (!loadingElement) {
    loadingElement = document.createElement('div')
    loadingElement.className = 'kit-loading'
    loadingElement.append(document.createElement('div'))
    notices.prepend(loadingElement)
  }
  loadingElement.firstElementChild!.textContent = text
}

/** Covers the app, so that nothing can be tapped, until `end` is called. `setText` changes the text. */
export function openMask(text = '加载中...') {
  const key = {}
  const mask = {
    setText(text: string) {
      maskTexts.set(key, text)
      drawLoading()
    },
    end() {
      maskTexts.delete(key)
      drawLoading()
    },
  }
  mask.setText(text)
  return mask
}

interface MaskOptions {
  /** Keeps the app covered when the user goes back, for work that must not be started twice. */
  isPersistent?: boolean
}

/**
 * Calls `uncover` when the user leaves the shown page, so that work on a hanging connection doesn't block the app. Call the
 * returned function when the work has ended.
 */
export function uncoverOnLeave(uncover: () => void) {
  const page = pageSystem.stack.value.at(-1)
  return watch(pageSystem.stack, (pages) => page && !pages.includes(page) && uncover())
}

/** Covers the app until `work` has ended, if that takes longer than 300 ms. */
export async function maskWhile<Result>(work: Promise<Result>, text?: string, { isPersistent = false }: MaskOptions = {}): Promise<Result> {
  let mask: ReturnType<typeof openMask> | undefined
  const timer = setTimeout(() => (mask = openMask(text)), 300)
  const uncover = () => {
    clearTimeout(timer)
    mask?.end()
  }
  const stop = uncoverOnLeave(() => isPersistent || uncover())
  try {
    return await work
  } finally {
    stop()
    uncover()
  }
}

const shownMasks: ReturnType<typeof openMask>[] = []
/** Covers the app until `hideLoading`. Each call needs a `hideLoading` of its own. */
export const showLoading = (text?: string) => void shownMasks.push(openMask(text))
export const hideLoading = () => shownMasks.pop()?.end()

export interface ConfirmOptions {
  title?: string
  content?: string
  /** Shown above the content. A long press saves it, as everywhere in a browser. */
  picture?: string
  confirmText?: string
  cancelText?: string
  /** Without a cancel button, the dialog stays open until its only button is tapped. */
  showCancel?: boolean
}

/** Resolves with true when the user confirms. */
export const confirmDialog = ({
  title = '',
  content = '',
  picture,
  confirmText = '确定',
  cancelText = '取消',
  showCancel = true,
}: ConfirmOptions): Promise<boolean> =>
  openOverlay<boolean>(ConfirmDialog, { title, content, picture, confirmText, cancelText, showCancel }, showCancel ? false : undefined)

export const confirmModal = async (text: string) => ({ confirm: await confirmDialog({ content: text }) })

interface ActionSheetOptions {
  title?: string
  /** The index of the current choice. */
  chosen?: number
}

/** Resolves with the index of the tapped item, or with -1 when the sheet is dismissed. */
export const actionSheet = (items: readonly string[], options: ActionSheetOptions = {}): Promise<number> =>
  openOverlay<number>(ActionSheet, { items, ...options }, -1)

/** Removes everything from the screen. The promises of open dialogs stay pending. */
export function clearFeedback() {
  hideToast()
  maskTexts.clear()
  shownMasks.length = 0
  drawLoading()
  notices.replaceChildren()
  clearOverlays()
}
