import { explainWhile, requestAndroidPermission } from '@/components/permission/permissionChecker'
import { makePhoneCall, systemInfo } from '@/kit/device'
import { storage } from '@/kit/storage'

/** Requests the Android permission to make calls. The first time, a note explains why. `noteKey` remembers that it was shown. */
async function requestCallPermission(noteKey: string) {
  const asked = requestAndroidPermission('android.permission.CALL_PHONE')
  await (storage.get(noteKey) ? asked : explainWhile('用于拨打电话', asked))
  storage.set(noteKey, 1)
}

export function callBuyer(phone = '', noteKey?: string) {
  if (noteKey && systemInfo().platform !== 'ios') void requestCallPermission(noteKey)
  void makePhoneCall(phone)
}
