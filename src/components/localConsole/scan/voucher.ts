/** Customers show a code for what they have bought; merchants and staff write it off. */
import type { verifyLifeStoreVoucherCode } from '@/api/lifeStoreOrders'
import { useBusy } from '@/core/busy'
import { readJsonText } from '@/core/jsonText'
import { isTaken } from '@/core/request'
import { scanCode } from '@/kit/device'
import { maskWhile } from '@/kit/feedback'
import { openOverlay } from '@/kit/feedback/overlays'
import WrittenOffPopup from './WrittenOffPopup.vue'

export type WriteOff = typeof verifyLifeStoreVoucherCode

export const showWrittenOff = (code: string) => openOverlay(WrittenOffPopup, { code }, true)

/** A button that scans a customer's QR code. Texts of another kind are none of its business. */
export function useVoucherScan(writeOff: WriteOff, afterwards = () => {}) {
  const [scan] = useBusy(async () => {
    const voucher = readJsonText<{ code: string }>(await scanCode())
    if (!voucher || !(await isTaken(maskWhile(writeOff({ code: voucher.code }))))) return
    afterwards()
    void showWrittenOff(voucher.code)
  })
  return scan
}
