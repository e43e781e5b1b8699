import { confirmDialog } from '../feedback'
import { shell } from '../native/shell'

/** Whether reading shows no prompt. A page that reads without a tap asks this first. */
export async function canReadClipboardSilently(): Promise<boolean> {
  if (shell().readClipboard) return true
  try {
    return (await navigator.permissions.query({ name: 'clipboard-read' as PermissionName })).state === 'granted'
  } catch {
    return false
  }
}

/** The clipboard's text; empty when it holds none or may not be read. */
export async function readClipboard(): Promise<string> {
  try {
    return await (shell().readClipboard?.() ?? navigator.clipboard.readText())
  } catch {
    return ''
  }
}

/** The way of browsers and addresses that have no asynchronous clipboard. */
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
 * Puts a text on the clipboard; false when it was refused. Browsers take one only shortly after a tap, and Safari only in
 * the moment of it, whatever `userActivation` says: a text that had to be fetched needs a tap of its own.
 */
export const writeClipboard = async (text: string): Promise<boolean> =>
  (await tryToWrite(text)) || (text !== '' && (await confirmDialog({ content: '复制到剪贴板', confirmText: '继续' })) && tryToWrite(text))
