/** Writes SVGA 2 animations: a zlib-compressed protobuf message with the pictures, and the position of each in every frame. */
import { deflateSync } from 'node:zlib'

/** Where a picture is at one moment: `x` and `y` are its centre, in pixels of the animation. */
export interface Pose {
  x: number
  y: number
  scale?: number
  /** Scales only the width, as for a turning coin; -1 mirrors the picture. */
  stretch?: number
  /** In degrees. */
  turn?: number
  /** 0 to 1. */
  alpha?: number
}

export interface Sprite {
  /** A key of `pictures`. */
  picture: string
  /** The pose at a time from 0 to 1; undefined while the picture is invisible. */
  pose(time: number): Pose | undefined
}

interface Movie {
  width: number
  height: number
  seconds: number
  /** Frames per second: 1, 2, 3, 5, 6, 10, 12, 15, 20, 30 or 60. */
  rate: number
  /** PNG files. */
  pictures: Record<string, Buffer>
  /** From back to front. */
  sprites: Sprite[]
}

function varint(value: number): Buffer {
  const bytes: number[] = []
  for (; value > 127; value >>>= 7) bytes.push((value & 127) | 128)
  return Buffer.from([...bytes, value])
}
const tag = (field: number, wire: 0 | 2 | 5) => varint((field << 3) | wire)
const whole = (field: number, value: number) => Buffer.concat([tag(field, 0), varint(value)])
const bytes = (field: number, value: string | Buffer) => {
  const body = Buffer.from(value as string)
  return Buffer.concat([tag(field, 2), varint(body.length), body])
}
const message = (field: number, ...parts: Buffer[]) => bytes(field, Buffer.concat(parts))

/** Rounds to 1 / `steps`: finer steps are invisible, and rounded numbers compress well. */
const float = (field: number, value: number, steps: number) => {
  const body = Buffer.alloc(4)
  body.writeFloatLE(Math.round(value * steps) / steps)
  return Buffer.concat([tag(field, 5), body])
}
const floats = (values: number[], steps: number) => values.map((value, at) => float(at + 1, value, steps))

/** Every PNG has its width and height at these offsets. */
const sizeOf = (png: Buffer) => ({ width: png.readUInt32BE(16), height: png.readUInt32BE(20) })

function writeFrame(pose: Pose | undefined, { width, height }: ReturnType<typeof sizeOf>): Buffer {
  const layout = message(2, ...floats([0, 0, width, height], 1))
  if (!pose || pose.alpha === 0) return message(2, layout)
  const { x, y, scale = 1, stretch = 1, turn = 0, alpha = 1 } = pose
  const [cos, sin] = [Math.cos((turn * Math.PI) / 180) * scale, Math.sin((turn * Math.PI) / 180) * scale]
  const turned = [cos * stretch, sin * stretch, -sin, cos] as const
  const left = x - (turned[0] * width + turned[2] * height) / 2
  const top = y - (turned[1] * width + turned[3] * height) / 2
  return message(2, float(1, alpha, 32), layout, message(3, ...floats([...turned], 256), float(5, left, 4), float(6, top, 4)))
}

export function writeSvga({ width, height, seconds, rate, pictures, sprites }: Movie): Buffer {
  const count = Math.round(seconds * rate)
  const images = Object.entries(pictures).map(([key, png]) => message(3, bytes(1, key), bytes(2, png)))
  const layers = sprites.map(({ picture, pose }) => {
    const size = sizeOf(pictures[picture]!)
    return message(4, bytes(1, picture), ...Array.from({ length: count }, (_, at) => writeFrame(pose(at / (count - 1)), size)))
  })
  const params = message(2, float(1, width, 1), float(2, height, 1), whole(3, rate), whole(4, count))
  return deflateSync(Buffer.concat([bytes(1, '2.0.0'), params, ...images, ...layers]), { level: 9 })
}
