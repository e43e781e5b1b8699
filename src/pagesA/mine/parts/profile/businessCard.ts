/** Draws the business card, with the user's name and a QR code that leads to their page. */
import { iconMyCardBackground, logoImage } from '@/core/pictures'
import type { UserInfo } from '@/core/store'

/** All coordinates refer to a card of this size. */
export const CARD = { width: 654, height: 1080 }
/** Canvas pixels per unit. Sharp on every phone, and in the saved picture. */
const DENSITY = 2
const PANEL = { left: 48, top: 260, width: 558, height: 640, radius: 32 }
const SIZE = { avatar: 162, code: 302 }

/** Cuts the name so that it fits with "..." at the end. Keeps at least the first character. */
export function shortenName(name: string, limit: number, widthOf: (text: string) => number): string {
  const letters = [...name]
  for (let end = 1; end < letters.length; end++)
    if (widthOf(`${letters.slice(0, end + 1).join('')}...`) > limit) return `${letters.slice(0, end).join('')}...`
  return name
}

async function loadPicture(src: string): Promise<HTMLImageElement> {
  const picture = new Image()
  // Without CORS, a picture from another host would make it impossible to export the canvas.
  picture.crossOrigin = 'anonymous'
  picture.src = src
  await picture.decode()
  return picture
}

/** The avatar, or the app's logo if there is none or it can't be loaded. */
const loadAvatar = (src?: string) => (src ? loadPicture(src).catch(() => loadPicture(logoImage)) : loadPicture(logoImage))

/** `screenWidth` is in CSS pixels, like the margins beside the name. */
export async function drawCard(canvas: HTMLCanvasElement, user: UserInfo, qrCode: string, screenWidth: number) {
  const [background, avatar, code] = await Promise.all([loadPicture(iconMyCardBackground), loadAvatar(user.avatar), loadPicture(qrCode)])
  canvas.width = CARD.width * DENSITY
  canvas.height = CARD.height * DENSITY
  const context = canvas.getContext('2d')!
  context.scale(DENSITY, DENSITY)
  context.drawImage(background, 0, 0, CARD.width, CARD.height)

  context.fillStyle = '#fff'
  context.beginPath()
  context.roundRect(PANEL.left, PANEL.top, PANEL.width, PANEL.height, PANEL.radius)
  context.fill()

  const middle = CARD.width / 2
  context.save()
  context.beginPath()
  context.arc(middle, 261, SIZE.avatar / 2, 0, 2 * Math.PI)
  context.clip()
  // Crops the avatar to a square from its centre.
  const side = Math.min(avatar.naturalWidth, avatar.naturalHeight)
  const [left, top] = [(avatar.naturalWidth - side) / 2, (avatar.naturalHeight - side) / 2]
  context.drawImage(avatar, left, top, side, side, 246, 180, SIZE.avatar, SIZE.avatar)
  context.restore()

  const drawText = (text: string, baseline: number, size: number, color = '#111111') => {
    context.fillStyle = color
    context.font = `${size}px ${getComputedStyle(canvas).fontFamily}`
    context.textAlign = 'center'
    context.fillText(text, middle, baseline)
  }
  context.font = `40px ${getComputedStyle(canvas).fontFamily}`
  const limit = PANEL.width - (20 * 750) / screenWidth
  drawText(
    shortenName(user.nickName ?? '', limit, (text) => context.measureText(text).width),
    422,
    40,
  )
  drawText(`OrvaneID号：${user.userCode ?? ''}`, 478, 28)
  context.drawImage(code, 176, 510, SIZE.code, SIZE.code)
  drawText('Orvane扫一扫，立即关注我', 860, 28, '#949494')
}
