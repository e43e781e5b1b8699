/** What the device keeps between launches: one JSON value a key. */

/** Values that the device refused to keep, because it is full or keeps nothing. They last until the app closes. */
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
    // Who asks for a list reads its entries: one without a value is damage too.
    return Array.isArray(value) ? (value.filter((entry) => entry !== null) as T) : fallback
  } catch {
    return fallback
  }
}

export const storage = {
  /** The stored value; the fallback when there is none or it is damaged. */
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
      // A device that keeps nothing has nothing to remove.
    }
  },
}
