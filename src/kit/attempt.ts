/** Reports an error as uncaught, without interrupting the current work. */
export const reportUncaughtError = (error: unknown) =>
  queueMicrotask(() => {
    throw error
  })

/** Calls a listener and reports its error, so that the remaining listeners still run. */
export function attempt<Result>(listener: () => Result): Result | undefined {
  try {
    return listener()
  } catch (error) {
    reportUncaughtError(error)
    return undefined
  }
}
