/*
 * Passes the same platform to each part of the accounts domain in turn, so what they register
 * shares one `api` and one database.
 */
import type { Platform } from '../../platform'
import { serveContacts } from './contacts'
import { serveMoments } from './moments'
import { serveProfile } from './profile'
import { serveSettings } from './settings'
import { signIn } from './signIn'

/** Accounts: sign-in, profile, settings, contacts and moments. */
export function accounts(platform: Platform) {
  signIn(platform)
  serveProfile(platform)
  serveSettings(platform)
  serveContacts(platform)
  serveMoments(platform)
}
