import { explainWhile, requestAndroidPermission } from '@/components/permission/permissionChecker'
import { makePhoneCall, systemInfo } from '@/kit/device'
import { storage } from '@/kit/storage'

/** An Android phone asks for leave while the call begins. The first time, which `noteKey` remembers, a note says why. */
async function askForLeave(noteKey: string) {
  const asked = requestAndroidPermission('android.permission.CALL_PHONE')
  await (storage.get(noteKey) ? asked : explainWhile('用于拨打电话', asked))
  storage.set(noteKey, 1)
}

export function callBuyer(phone = '', noteKey?: string) {
  if (noteKey && systemInfo().platform !== 'ios') void askForLeave(noteKey)
  void makePhoneCall(phone)
}
