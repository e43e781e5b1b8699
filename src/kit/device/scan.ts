import { toast } from '../feedback'
import { openOverlay } from '../feedback/overlays'
import { offerReload } from '../update'

/**
 * Lets the user scan a QR code or a product's barcode. Resolves with its text, or with an empty string when the user goes back. A
 * page with its own camera view uses `scan/CodeScanner.vue` instead.
 */
export async function scanCode(): Promise<string> {
  // The view is loaded on demand, which can fail, for instance when the app was updated while a console stayed open.
  const view = await import('./scan/ScanView.vue').catch(async (error: unknown) => {
    if (!(await offerReload(error, '扫码'))) toast('扫码加载失败，请重试')
  })
  return view ? openOverlay<string>(view.default, {}, '') : ''
}
