import { persistentStore } from '@/lib/stores'

// The other scheme's page may hand its older book over at any time, and an entry does not say when
// it was changed. So this store remembers which encrypted passwords it has replaced or deleted.
const STORE_KEY = 'addressbookRetired'
const MAX_COUNT = 2000

interface Entry {
  password?: string
}

export function retirePasswords(before: readonly Entry[], after: readonly Entry[]): void {
  const kept = new Set(after.map(saltOf))
  const retired = before.map(saltOf).filter((salt) => salt && !kept.has(salt))
  if (retired.length === 0) return
  persistentStore.setJson(STORE_KEY, [...readRetired(), ...retired].slice(-MAX_COUNT))
}

export function hasRetiredPassword(entry: Entry): boolean {
  return readRetired().includes(saltOf(entry))
}

function readRetired(): unknown[] {
  const salts = persistentStore.getJson(STORE_KEY)
  return Array.isArray(salts) ? salts : []
}

/** Random at each encryption: it tells cipher texts apart, and nothing of what they hold. */
function saltOf({ password = '' }: Entry): string {
  return password.slice(10, 21)
}
