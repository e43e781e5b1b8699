import { confirmDialog } from '../feedback'
import { shell } from '../native/shell'

/** Whether the clipboard can be read without a prompt. Check this before reading it without a tap. */
export async function canReadClipboardSilently(): Promise<boolean> {
  if (shell().readClipboard) return true
  try {
    return (await navigator.permissions.query({ name: 'clipboard-read' as PermissionName })).state === 'granted'
  } catch {
    return false
  }
}

/** Returns the clipboard's text, or an empty string when there is none or access is refused. */
export async function readClipboard(): Promise<string> {
  try {
    return await (shell().readClipboard?.() ?? navigator.clipboard.readText())
  } catch {
    return ''
  }
}

/** Fallback for browsers and addresses without the asynchronous clipboard API. */
function copySelectedText(text: string): boolean {
  const area = document.createElement('textarea')
  area.value = text
  area.readOnly = true
  area.style.cssText = 'position:fixed;top:0;opacity:0'
  document.body.append(area)
  area.select()
  try {
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    area.remove()
  }
}

async function tryToWrite(text: string): Promise<boolean> {
  try {
    await (shell().writeClipboard?.(text) ?? navigator.clipboard.writeText(text))
    return true
  } catch {
    return copySelectedText(text)
  }
}

/**
 * Copies a text to the clipboard; false when that is refused. Browsers only allow it shortly after a tap, and Safari only during
 * the tap itself, whatever `userActivation` says. So a text that had to be fetched first needs another tap, which a dialog asks
 * for.
 */
export const writeClipboard = async (text: string): Promise<boolean> =>
  (await tryToWrite(text)) || (text !== '' && (await confirmDialog({ content: '复制到剪贴板', confirmText: '继续' })) && tryToWrite(text))
