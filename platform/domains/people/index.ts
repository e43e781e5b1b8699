import type { Platform } from '../../platform'
import { contacts } from './contacts'
import { momentDesk } from './moments'
import { profile } from './profile'
import { settings } from './settings'
import { signIn } from './signIn'

/** Accounts: the ways in, what users tell about themselves, whom they follow, and their moments. */
export function accounts(platform: Platform) {
  signIn(platform)
  profile(platform)
  settings(platform)
  contacts(platform)
  momentDesk(platform)
}
