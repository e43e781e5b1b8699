import { shell } from './shell'

const PARAMETER = 'launch'

/** In a browser, the arguments come once, as `?launch=` in the first address, and are removed from it at once. */
function takeFromAddress(): string {
  const address = new URL(location.href)
  const text = address.searchParams.get(PARAMETER)
  if (text === null) return ''
  // The other parameters keep their encoding: "%20" must not become "+".
  const others = address.search
    .slice(1)
    .split('&')
    .filter((pair) => pair.split('=')[0] !== PARAMETER)
  address.search = others.join('&')
  history.replaceState(history.state, '', address)
  return text
}

let text = takeFromAddress()

export const launchArguments = () => shell().launchArguments?.() ?? text

export function clearLaunchArguments() {
  shell().clearLaunchArguments?.()
  text = ''
}
