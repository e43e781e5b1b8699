import type { Platform } from '../../platform'
import { profile } from './profile'
import { settings } from './settings'
import { signIn } from './signIn'

/** Accounts: the ways in, and what a user keeps about themselves. */
export function accounts(platform: Platform) {
  signIn(platform)
  profile(platform)
  settings(platform)
}
