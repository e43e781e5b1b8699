/** Customers show a code for what they have bought; merchants and staff write it off. */
import type { verifyLifeStoreVoucherCode } from '@/api/lifeStoreOrders'
import { useBusy } from '@/core/busy'
import { readJsonText } from '@/core/jsonText'
import { isTaken, type Id } from '@/core/request'
import { scanCode } from '@/kit/device'
import { maskWhile } from '@/kit/feedback'
import { openOverlay } from '@/kit/feedback/overlays'
import WrittenOffPopup from './WrittenOffPopup.vue'

export type WriteOff = typeof verifyLifeStoreVoucherCode

export const showWrittenOff = (code: string) => openOverlay(WrittenOffPopup, { code }, true)

/** What a customer's QR code holds, or the code's digits alone, as people type them; undefined for any other text. */
export function readVoucher(text: string): { code: string; orderId?: Id } | undefined {
  const { code, orderId } = /^\d+$/.test(text) ? { code: text } : (Object(readJsonText<unknown>(text)) as { code?: Id; orderId?: Id })
  return code ? { code: String(code), orderId } : undefined
}

/** A button that scans a customer's QR code. */
export function useVoucherScan(writeOff: WriteOff, afterwards = () => {}) {
  const [scan] = useBusy(async () => {
    const voucher = readVoucher(await scanCode())
    if (!voucher || !(await isTaken(maskWhile(writeOff({ code: voucher.code }))))) return
    afterwards()
    void showWrittenOff(voucher.code)
  })
  return scan
}
