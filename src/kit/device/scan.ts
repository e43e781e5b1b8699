import { openOverlay } from '../feedback/overlays'

/**
 * Lets the person scan a QR code or a bar code of goods; resolves with its text, or with an empty
 * one when they go back. A page with a view of its own uses `scan/CodeScanner.vue` instead.
 */
export const scanCode = async (): Promise<string> => openOverlay<string>((await import('./scan/ScanView.vue')).default, {}, '')
