import type { Platform } from '../../platform'
import type { Call } from '../../routes'
import { devices, type User } from './records'

/** Notes that an account has signed in on the caller's device. */
export function rememberOnDevice({ db }: Platform, { device }: Call, user: User) {
  const { userIds } = db(devices).get(device) ?? db(devices).add({ id: device, userIds: [] })
  if (!userIds.includes(user.id)) userIds.push(user.id)
}

export const isOnDevice = ({ db }: Platform, { device }: Call, userId: number) => !!db(devices).get(device)?.userIds.includes(userId)
