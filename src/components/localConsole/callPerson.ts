import { explainWhile, requestAndroidPermission } from '@/components/permission/permissionChecker'
import { makePhoneCall, systemInfo } from '@/kit/device'

/** An Android phone asks for leave while the call begins. */
export function callPerson(phone: string) {
  if (systemInfo().platform !== 'ios') void explainWhile('用于拨打电话号码', requestAndroidPermission('android.permission.CALL_PHONE'))
  return makePhoneCall(phone)
}
