import { requestInBackground } from '@/components/permission/permissionChecker'
import { makePhoneCall } from '@/kit/device'

export function callPerson(phone: string) {
  requestInBackground('android.permission.CALL_PHONE', '用于拨打电话号码')
  return makePhoneCall(phone)
}
