export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'

/** Only some browsers report the type of the connection. In the others it is 'unknown' while online. */
const connection = () => (navigator as { connection?: EventTarget & { type?: string } }).connection

function getNetworkType(): NetworkType {
  if (navigator.onLine === false) return 'none'
  const type = connection()?.type
  return type === 'wifi' || type === 'cellular' ? type : 'unknown'
}

export interface NetworkStatus {
  isConnected: boolean
  networkType: NetworkType
}

/** Reports each change of the network. Call the returned function to stop. */
export function onNetworkChange(handler: (status: NetworkStatus) => void): () => void {
  let last = getNetworkType()
  const report = () => {
    const networkType = getNetworkType()
    if (networkType === last) return
    last = networkType
    handler({ isConnected: networkType !== 'none', networkType })
  }
  const listening = new AbortController()
  const { signal } = listening
  window.addEventListener('online', report, { signal })
  window.addEventListener('offline', report, { signal })
  connection()?.addEventListener('change', report, { signal })
  return () => listening.abort()
}
