/** A key-value store whose calls never fail. */
export interface Store {
  get(key: string): string | undefined
  /** Answers whether the text was stored; a store can be full. */
  set(key: string, text: string): boolean
  /** Gives nothing for an entry that is absent or not JSON. The content is not checked. */
  getJson<T = unknown>(key: string): T | undefined
  setJson(key: string, value: unknown): boolean
  remove(key: string): void
  clear(): void
}

/** Ends with the window. */
export const sessionStore = createStore('sessionStorage')

/** Survives restarts. */
export const persistentStore = createStore('localStorage')

export function getSessionItem(key: string): string | undefined {
  return sessionStore.get(key)
}

function createStore(name: 'sessionStorage' | 'localStorage'): Store {
  // There is no window in Node, and a browser may deny a page its storage.
  const storage = attempt(() => window[name]) ?? createMemoryStorage()
  const get = (key: string) => attempt(() => storage.getItem(key)) ?? undefined
  const write = (key: string, getText: () => string) =>
    attempt(() => {
      storage.setItem(key, getText())
      return true
    }) ?? false

  return {
    get,
    set: (key, text) => write(key, () => text),
    getJson(key) {
      const text = get(key)
      return text ? attempt(() => JSON.parse(text)) : undefined
    },
    setJson: (key, value) => write(key, () => JSON.stringify(value ?? null)),
    remove: (key) => attempt(() => storage.removeItem(key)),
    clear: () => attempt(() => storage.clear()),
  }
}

function createMemoryStorage(): Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'clear'> {
  const entries = new Map<string, string>()
  return {
    getItem: (key) => entries.get(key) ?? null,
    setItem: (key, text) => entries.set(key, text),
    removeItem: (key) => entries.delete(key),
    clear: () => entries.clear(),
  }
}

function attempt<T>(operation: () => T): T | undefined {
  try {
    return operation()
  } catch {
    return undefined
  }
}
