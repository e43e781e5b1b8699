import type { OrvaneShell } from './types'

/** The shell around the page; without one, a record that can do nothing. */
export const shell = (): OrvaneShell => window.orvaneShell ?? {}
