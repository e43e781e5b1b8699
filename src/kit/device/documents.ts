import { confirmDialog, toast } from '../feedback'
import { shell } from '../native/shell'
import { systemInfo } from './system'

const toDataUrl = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

/** On phones, browsers in other apps, as in WeChat, save no files. */
const isInOtherApp = () => /; wv\)|Mobile.*(MicroMessenger|AlipayClient)/.test(navigator.userAgent)

/** Puts a file among the browser's downloads. */
function saveFile(file: Blob, name: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  link.click()
  // The download reads the address a moment later.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

/** Opens a file in the phone's viewer; in a browser it becomes a download, which opens there. */
export async function openDocument(file: Blob, name: string): Promise<void> {
  if (shell().openDocument) await shell().openDocument!(await toDataUrl(file), name)
  else if (isInOtherApp()) toast('请点击右上角，在浏览器中打开后下载', 4000)
  else saveFile(file, name)
}

/**
 * Saves a picture, given by its address or as a data URL. False where only the person can, by a long press on it. Rejects
 * when it cannot be had.
 */
export async function saveImageToAlbum(source: string, name = String(Date.now())): Promise<boolean> {
  // iPhones keep what was downloaded apart from the photos.
  if (!shell().saveImageToAlbum && (isInOtherApp() || systemInfo().platform === 'ios')) {
    await confirmDialog({ picture: source, content: '请长按图片保存，或截屏', confirmText: '关闭', showCancel: false })
    return false
  }
  const reply = await fetch(source)
  if (!reply.ok) throw new Error(`The picture answered with ${reply.status}`)
  const picture = await reply.blob()
  if (!picture.type.startsWith('image/')) throw new Error('Not a picture')
  if (shell().saveImageToAlbum) await shell().saveImageToAlbum!(await toDataUrl(picture))
  else saveFile(picture, `${name}.${picture.type.slice(6).replace(/\+.*/, '').replace('jpeg', 'jpg')}`)
  return true
}

/** Prints some lines. A phone app opens them in the viewer, which can print. */
export async function printText(lines: readonly string[], name: string): Promise<void> {
  if (shell().openDocument) return openDocument(new Blob([lines.join('\n')], { type: 'text/plain' }), `${name}.txt`)
  const frame = document.createElement('iframe')
  // Browsers print no frame that takes part in no layout.
  frame.style.cssText = 'position:fixed;width:0;height:0;border:0;visibility:hidden'
  document.body.append(frame)
  const { document: sheet } = frame.contentWindow!
  sheet.body.append(...lines.map((line) => Object.assign(sheet.createElement('p'), { textContent: line })))
  frame.contentWindow!.addEventListener('afterprint', () => frame.remove())
  frame.contentWindow!.print()
}
