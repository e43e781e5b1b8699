type CodeReader = (picture: ImageBitmapSource) => Promise<string | null>

interface Detector {
  detect(picture: ImageBitmapSource): Promise<{ rawValue: string }[]>
}
interface DetectorClass {
  new (options: { formats: string[] }): Detector
  getSupportedFormats(): Promise<string[]>
}

const wanted = ['qr_code', 'ean_13', 'ean_8']

async function createDetector(): Promise<CodeReader | null> {
  const Detector = (window as { BarcodeDetector?: DetectorClass }).BarcodeDetector
  const supported: string[] = (await Detector?.getSupportedFormats().catch(() => [])) ?? []
  const formats = wanted.filter((format) => supported.includes(format))
  if (!Detector || !formats.length) return null
  const detector = new Detector({ formats })
  return async (picture) => (await detector.detect(picture).catch(() => []))[0]?.rawValue ?? null
}

/** Fallback for iPhones and most desktop browsers, which have no barcode detector. */
async function createDecoder(): Promise<CodeReader> {
  const { default: decode } = await import('jsqr')
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  return async (source) => {
    const picture = await createImageBitmap(source)
    // A smaller picture is enough to find a code, and much faster to read.
    const scale = Math.min(1, 800 / Math.max(picture.width, picture.height))
    canvas.width = Math.round(picture.width * scale)
    canvas.height = Math.round(picture.height * scale)
    if (!canvas.width || !canvas.height) return null
    context.drawImage(picture, 0, 0, canvas.width, canvas.height)
    picture.close()
    const { data, width, height } = context.getImageData(0, 0, canvas.width, canvas.height)
    return decode(data, width, height)?.data || null
  }
}

/** Creates a function that reads the first code in a picture. */
export const createCodeReader = async (): Promise<CodeReader> => (await createDetector()) ?? createDecoder()
