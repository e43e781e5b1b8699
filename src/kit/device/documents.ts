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

/** On phones, browsers inside other apps, such as WeChat's, can't save files. */
const isInAppBrowser = () => /; wv\)|Mobile.*(MicroMessenger|AlipayClient)/.test(navigator.userAgent)

/** Saves a file as a browser download. */
function saveFile(file: Blob, name: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  link.click()
  // The browser reads the URL a moment after the click.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

/** Opens a file in the phone's document viewer. A browser downloads it instead. */
export async function openDocument(file: Blob, name: string): Promise<void> {
  if (shell().openDocument) await shell().openDocument!(await toDataUrl(file), name)
  else if (isInAppBrowser()) toast('请点击右上角，在浏览器中打开后下载', 4000)
  else saveFile(file, name)
}

/**
 * Saves a picture, given by its address or as a data URL. Resolves with false where only the user can save it, by a long press.
 * Rejects when the picture can't be loaded.
 */
export async function saveImageToAlbum(source: string, name = String(Date.now())): Promise<boolean> {
  // iPhones store downloads among the files, not among the photos.
  if (!shell().saveImageToAlbum && (isInAppBrowser() || systemInfo().platform === 'ios')) {
    await confirmDialog({ picture: source, content: '请长按图片保存，或截屏', confirmText: '关闭', showCancel: false })
    return false
  }
  const reply = await fetch(source)
  if (!reply.ok) throw new Error(`The picture could not be loaded: HTTP ${reply.status}`)
  const picture = await reply.blob()
  if (!picture.type.startsWith('image/')) throw new Error('The file is not a picture')
  if (shell().saveImageToAlbum) await shell().saveImageToAlbum!(await toDataUrl(picture))
  else saveFile(picture, `${name}.${picture.type.slice(6).replace(/\+.*/, '').replace('jpeg', 'jpg')}`)
  return true
}

/** Prints some lines. The phone app opens them in its document viewer, which can print. */
export async function printText(lines: readonly string[], name: string): Promise<void> {
  if (shell().openDocument) return openDocument(new Blob([lines.join('\n')], { type: 'text/plain' }), `${name}.txt`)
  const frame = document.createElement('iframe')
  // Browsers don't print a frame with `display: none`, so it is only made invisible.
  frame.style.cssText = 'position:fixed;width:0;height:0;border:0;visibility:hidden'
  document.body.append(frame)
  const { document: sheet } = frame.contentWindow!
  sheet.body.append(...lines.map((line) => Object.assign(sheet.createElement('p'), { textContent: line })))
  frame.contentWindow!.addEventListener('afterprint', () => frame.remove())
  frame.contentWindow!.print()
}
