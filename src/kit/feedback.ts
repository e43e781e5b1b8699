/**
 * Toasts, loading masks, dialogs and action sheets. They lie over the whole app, outlive a change
 * of page and can be called from anywhere.
 */
import { watch } from 'vue'
import ActionSheet from './feedback/ActionSheet.vue'
import ConfirmDialog from './feedback/ConfirmDialog.vue'
import { clearOverlays, openOverlay } from './feedback/overlays'
import './feedback/notices.css'
import { pageSystem } from './nav'

export { closeTopOverlay } from './feedback/overlays'

/**
 * Screen readers tell what comes into a place that they know, and often miss one that comes with its text. So it stands
 * from the start, and holds whatever tells of itself.
 */
export const notices = document.createElement('div')
notices.setAttribute('role', 'status')
notices.setAttribute('aria-atomic', 'false')
document.body.append(notices)

/** Tells a text to those who hear the screen, and shows nothing. */
export function tell(text: string) {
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
 * Shows a text for a moment, below a picture where there is one. A new toast replaces the one before; an empty text
 * changes nothing.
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
/** The texts of all that the person waits for. The latest is shown; the app stays covered until the last has ended. */
const waits = new Map<object, string>()

function drawLoading() {
  const text = [...waits.values()].at(-1)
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

/** A mask over the app, so that nothing can be tapped until its `end`. `say` changes its text. */
export function openMask(text = '加载中...') {
  const own = {}
  const mask = {
    say(text: string) {
      waits.set(own, text)
      drawLoading()
    },
    end() {
      waits.delete(own)
      drawLoading()
    },
  }
  mask.say(text)
  return mask
}

interface MaskOptions {
  /** Also after the back key: such work must not begin a second time. */
  stays?: boolean
}

/** On a line that hangs the back key is the way out: the page below is free. Call the result when the work has ended. */
export function uncoverOnLeave(uncover: () => void) {
  const page = pageSystem.stack.value.at(-1)
  return watch(pageSystem.stack, (pages) => page && !pages.includes(page) && uncover())
}

/** Covers the app while the person waits for something that takes more than a moment. */
export async function maskWhile<Result>(work: Promise<Result>, text?: string, { stays = false }: MaskOptions = {}): Promise<Result> {
  let mask: ReturnType<typeof openMask> | undefined
  const timer = setTimeout(() => (mask = openMask(text)), 300)
  const uncover = () => {
    clearTimeout(timer)
    mask?.end()
  }
  const stop = uncoverOnLeave(() => stays || uncover())
  try {
    return await work
  } finally {
    stop()
    uncover()
  }
}

const shownMasks: ReturnType<typeof openMask>[] = []
/** Covers the app until its `hideLoading`: several at a time each need their own. */
export const showLoading = (text?: string) => void shownMasks.push(openMask(text))
export const hideLoading = () => shownMasks.pop()?.end()

export interface ConfirmOptions {
  title?: string
  content?: string
  /** Stands above the content. A long press saves it, as anywhere in a browser. */
  picture?: string
  confirmText?: string
  cancelText?: string
  /** Without a cancel button the dialog stays until its one button is tapped. */
  showCancel?: boolean
}

/** Resolves with true when the person confirms. */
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
  /** The index of what is chosen now. */
  chosen?: number
}

/** Resolves with the index of the tapped item, or -1. */
export const actionSheet = (items: readonly string[], options: ActionSheetOptions = {}): Promise<number> =>
  openOverlay<number>(ActionSheet, { items, ...options }, -1)

/** Takes everything off the screen; open dialogs stay unanswered. */
export function clearFeedback() {
  hideToast()
  waits.clear()
  shownMasks.length = 0
  drawLoading()
  notices.replaceChildren()
  clearOverlays()
}
