import type { OrderReceiverInfo } from '@/api/orders'
import { regionNames } from '@/components/address/region'
import { confirmDialog, maskWhile } from '@/kit/feedback'

type Receiver = Partial<OrderReceiverInfo>

const textOf = (receivers: readonly Receiver[]) =>
  receivers
    .map((receiver) =>
      [regionNames(receiver) + (receiver.address ?? ''), receiver.confirm_person, receiver.confirm_phone].filter(Boolean).join(' '),
    )
    .join('；')

/**
 * The buyer may have named somebody else since the page showed who gets the goods: the seller agrees to who gets them now.
 * Nothing is agreed to while `load` can't tell. A page that has shown nobody gives undefined: then the seller is asked.
 */
export async function agreesToReceivers(
  shown: readonly Receiver[] | undefined,
  load: () => Promise<readonly Receiver[] | undefined>,
  question: (receivers: string) => string,
): Promise<boolean> {
  const receivers = await maskWhile(load())
  if (!receivers) return false
  const text = textOf(receivers)
  if (shown && text === textOf(shown)) return true
  return (await confirmDialog({ title: '请核对收货信息', content: question(text) })) && agreesToReceivers(receivers, load, question)
}
