/** Ways to the customer or the rider. Both sheets stay until the merchant puts them away. */
import { explainWhile, requestAndroidPermission } from '@/components/permission/permissionChecker'
import { copyToClipboard } from '@/core/shareCode'
import { makePhoneCall, systemInfo } from '@/kit/device'
import { actionSheet, confirmDialog } from '@/kit/feedback'

export async function offerCall(phone: string) {
  while ((await actionSheet([phone], { title: '电话' })) === 0) {
    if (systemInfo().platform !== 'ios') void explainWhile('用于拨打电话号码', requestAndroidPermission('android.permission.CALL_PHONE'))
    await makePhoneCall(phone)
  }
}

export async function showAddress(address: string) {
  while (await confirmDialog({ title: '配送地址', content: address, confirmText: '复制', cancelText: '关闭' })) await copyToClipboard(address)
}
