import type { OrvaneShell } from './types'

/** The native shell around the page; an empty object in a browser. */
export const shell = (): OrvaneShell => window.orvaneShell ?? {}
