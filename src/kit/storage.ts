/** What the device keeps between launches: one JSON value per key. */

/** Values that the device couldn't store, because it is full or blocks storage. They last until the app closes. */
const unsaved = new Map<string, string>()

function read(key: string): string | null {
  try {
    return unsaved.get(key) ?? localStorage.getItem(key)
  } catch {
    return null
  }
}

function get<T>(key: string): T | undefined
function get<T>(key: string, fallback: T): T
function get<T>(key: string, fallback?: T): T | undefined {
  const text = read(key)
  if (text === null) return fallback
  try {
    const value = JSON.parse(text) ?? fallback
    if (!Array.isArray(fallback)) return value
    // Callers that expect a list read its entries, so a null entry counts as damage, too.
    return Array.isArray(value) ? (value.filter((entry) => entry !== null) as T) : fallback
  } catch {
    return fallback
  }
}

export const storage = {
  /** Returns the stored value, or the fallback if it is missing or damaged. */
  get,
  set(key: string, value: unknown) {
    const text = JSON.stringify(value)
    if (text === undefined) return storage.remove(key)
    try {
      localStorage.setItem(key, text)
      unsaved.delete(key)
    } catch (error) {
      console.warn(`"${key}" is kept only until the app closes.`, error)
      unsaved.set(key, text)
    }
  },
  remove(key: string) {
    unsaved.delete(key)
    try {
      localStorage.removeItem(key)
    } catch {
      // A device that blocks storage has nothing to remove.
    }
  },
}
