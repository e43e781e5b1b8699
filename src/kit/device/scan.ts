import { toast } from '../feedback'
import { openOverlay } from '../feedback/overlays'
import { offerRestart } from '../update'

/**
 * Lets the person scan a QR code or a bar code of goods; resolves with its text, or with an empty
 * one when they go back. A page with a view of its own uses `scan/CodeScanner.vue` instead.
 */
export async function scanCode(): Promise<string> {
  // It loads now, which may fail. A desk can stand open through an update of the app.
  const view = await import('./scan/ScanView.vue').catch(async (error: unknown) => {
    if (!(await offerRestart(error, '扫码'))) toast('扫码加载失败，请重试')
  })
  return view ? openOverlay<string>(view.default, {}, '') : ''
}
