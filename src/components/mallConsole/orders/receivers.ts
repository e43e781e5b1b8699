import type { OrderReceiverInfo } from '@/api/orders'
import { addressRegionText } from '@/components/address/region'
import { confirmDialog, maskWhile } from '@/kit/feedback'

type Receiver = Partial<OrderReceiverInfo>

const textOf = (receivers: readonly Receiver[]) =>
  receivers
    .map((receiver) =>
      [addressRegionText(receiver) + (receiver.address ?? ''), receiver.confirm_person, receiver.confirm_phone].filter(Boolean).join(' '),
    )
    .join('；')

/**
 * Makes sure that the seller knows who receives the goods, as the buyer may have changed that since the page loaded. The seller
 * has to confirm receivers that differ from `shown`, or all of them if the page has shown none. Resolves with false if the seller
 * declines or `load` has no answer.
 */
export async function confirmReceivers(
  shown: readonly Receiver[] | undefined,
  load: () => Promise<readonly Receiver[] | undefined>,
  question: (receivers: string) => string,
): Promise<boolean> {
  const receivers = await maskWhile(load())
  if (!receivers) return false
  const text = textOf(receivers)
  if (shown && text === textOf(shown)) return true
  return (await confirmDialog({ title: '请核对收货信息', content: question(text) })) && confirmReceivers(receivers, load, question)
}
