/** Customers show a code for what they have bought. Merchants and staff redeem it with `redeem`. */
import type { verifyLifeStoreVoucherCode } from '@/api/lifeStoreOrders'
import { useBusy } from '@/core/busy'
import { readJsonText } from '@/core/jsonText'
import { succeeds, type Id } from '@/core/request'
import { scanCode } from '@/kit/device'
import { maskWhile } from '@/kit/feedback'
import { openOverlay } from '@/kit/feedback/overlays'
import RedeemedPopup from './RedeemedPopup.vue'

export type Redeem = typeof verifyLifeStoreVoucherCode

export const showRedeemed = (code: string) => openOverlay(RedeemedPopup, { code }, true)

/** Reads the text of a customer's QR code, or just the digits of the code as people type them. Undefined for any other text. */
export function readVoucher(text: string): { code: string; orderId?: Id } | undefined {
  const { code, orderId } = /^\d+$/.test(text) ? { code: text } : (Object(readJsonText<unknown>(text)) as { code?: Id; orderId?: Id })
  return code ? { code: String(code), orderId } : undefined
}

/** For a button that scans a customer's QR code and redeems it. */
export function useVoucherScan(redeem: Redeem, onRedeemed = () => {}) {
  const [scan] = useBusy(async () => {
    const voucher = readVoucher(await scanCode())
    if (!voucher || !(await succeeds(maskWhile(redeem({ code: voucher.code }))))) return
    onRedeemed()
    void showRedeemed(voucher.code)
  })
  return scan
}
