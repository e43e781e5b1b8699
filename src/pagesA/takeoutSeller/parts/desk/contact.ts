/** Sheets to call the customer or the rider, and to copy the address. They stay open until the merchant closes them. */
import { callPerson } from '@/components/localConsole/callPerson'
import { copyToClipboard } from '@/core/shareCode'
import { actionSheet, confirmDialog } from '@/kit/feedback'

export async function offerCall(phone: string) {
  while ((await actionSheet([phone], { title: '电话' })) === 0) await callPerson(phone)
}

export async function showAddress(address: string) {
  while (await confirmDialog({ title: '配送地址', content: address, confirmText: '复制', cancelText: '关闭' }))
    await copyToClipboard(address)
}
