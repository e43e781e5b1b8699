/** Shows a fault as an uncaught error, without ending what is going on. */
export const reportFault = (fault: unknown) =>
  queueMicrotask(() => {
    throw fault
  })

/** Calls a listener. When it fails, the others still hear. */
export function attempt<Result>(listener: () => Result): Result | undefined {
  try {
    return listener()
  } catch (fault) {
    reportFault(fault)
    return undefined
  }
}
