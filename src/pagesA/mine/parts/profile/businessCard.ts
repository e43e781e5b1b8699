/** Draws the business card: who it is, and the QR code that leads to their page. */
import { iconMyCardBackground, logoImage } from '@/core/pictures'
import type { UserInfo } from '@/core/store'

/** All places are those of a card of this size. */
export const CARD = { width: 654, height: 1080 }
/** As many points a unit: sharp on every phone, and as a picture in the album. */
const DENSITY = 2
const PANEL = { left: 48, top: 260, width: 558, height: 640, radius: 32 }
const SIZE = { avatar: 162, code: 302 }

/** The name as far as it fits with "..." behind it; its first character always stands. */
export function shortenName(name: string, limit: number, widthOf: (text: string) => number): string {
  const letters = [...name]
  for (let end = 1; end < letters.length; end++)
    if (widthOf(`${letters.slice(0, end + 1).join('')}...`) > limit) return `${letters.slice(0, end).join('')}...`
  return name
}

async function loadPicture(src: string): Promise<HTMLImageElement> {
  const picture = new Image()
  // The card becomes a file: with a foreign picture that does not allow it, it could not.
  picture.crossOrigin = 'anonymous'
  picture.src = src
  await picture.decode()
  return picture
}

/** The avatar, or the app's own picture where there is none or it does not load. */
const loadAvatar = (src?: string) => (src ? loadPicture(src).catch(() => loadPicture(logoImage)) : loadPicture(logoImage))

/** `screenWidth` in pixels: the room at the ends of the name is measured in them. */
export async function drawCard(canvas: HTMLCanvasElement, user: UserInfo, qrCode: string, screenWidth: number) {
  const [background, avatar, code] = await Promise.all([loadPicture(iconMyCardBackground), loadAvatar(user.avatar), loadPicture(qrCode)])
  canvas.width = CARD.width * DENSITY
  canvas.height = CARD.height * DENSITY
  const pen = canvas.getContext('2d')!
  pen.scale(DENSITY, DENSITY)
  pen.drawImage(background, 0, 0, CARD.width, CARD.height)

  pen.fillStyle = '#fff'
  pen.beginPath()
  pen.roundRect(PANEL.left, PANEL.top, PANEL.width, PANEL.height, PANEL.radius)
  pen.fill()

  const middle = CARD.width / 2
  pen.save()
  pen.beginPath()
  pen.arc(middle, 261, SIZE.avatar / 2, 0, 2 * Math.PI)
  pen.clip()
  // Only the middle of a picture that is no square.
  const side = Math.min(avatar.naturalWidth, avatar.naturalHeight)
  const [left, top] = [(avatar.naturalWidth - side) / 2, (avatar.naturalHeight - side) / 2]
  pen.drawImage(avatar, left, top, side, side, 246, 180, SIZE.avatar, SIZE.avatar)
  pen.restore()

  const write = (text: string, baseline: number, size: number, color = '#111111') => {
    pen.fillStyle = color
    pen.font = `${size}px ${getComputedStyle(canvas).fontFamily}`
    pen.textAlign = 'center'
    pen.fillText(text, middle, baseline)
  }
  pen.font = `40px ${getComputedStyle(canvas).fontFamily}`
  const limit = PANEL.width - (20 * 750) / screenWidth
  write(
    shortenName(user.nickName ?? '', limit, (text) => pen.measureText(text).width),
    422,
    40,
  )
  write(`OrvaneID号：${user.userCode ?? ''}`, 478, 28)
  pen.drawImage(code, 176, 510, SIZE.code, SIZE.code)
  write('Orvane扫一扫，立即关注我', 860, 28, '#949494')
}
