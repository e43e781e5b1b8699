import { askPermission } from '@/components/permission/permissionChecker'
import { makePhoneCall } from '@/kit/device'
import { actionSheet, toast } from '@/kit/feedback'

/** Shows the number of a store or a buyer, and calls it when it is tapped. */
export async function callPhone(phone: string | undefined, title = '拨打电话') {
  if (!phone) return toast('没有电话号码')
  if ((await actionSheet([`+86-${phone}`], { title: '电话' })) < 0) return
  const message = '应用将能够访问您的拨号功能，帮助您轻松联系商家'
  if (await askPermission('phone', { title, message })) await makePhoneCall(phone)
}
