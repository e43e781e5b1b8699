import { shell } from './shell'

const PARAMETER = 'launch'

/** In a browser the arguments come once, as `?launch=` of the first address, and leave it at once. */
function takeFromAddress(): string {
  const address = new URL(location.href)
  const text = address.searchParams.get(PARAMETER)
  if (text === null) return ''
  address.searchParams.delete(PARAMETER)
  history.replaceState(history.state, '', address)
  return text
}

let text = takeFromAddress()

export const launchArguments = () => shell().launchArguments?.() ?? text

export function clearLaunchArguments() {
  shell().clearLaunchArguments?.()
  text = ''
}
