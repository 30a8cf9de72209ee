import { persistentStore } from '@/lib/stores'

interface SplashPreference {
  /** A page host, with its port if it has one. */
  ip: string
  /** Despite its name, true means that the splash is skipped. */
  showAgain?: boolean
}

const STORE_KEY = 'splashScreen'

export function readSplashPreference<Key extends keyof SplashPreference>(host: string, key: Key) {
  return readPreferences().find(({ ip }) => ip === host)?.[key] ?? null
}

export function writeSplashPreference(host: string, values: Partial<SplashPreference>) {
  const preferences = readPreferences()
  const known = preferences.find(({ ip }) => ip === host)
  if (known) Object.assign(known, values)
  else preferences.push({ ip: host, ...values })
  persistentStore.setJson(STORE_KEY, preferences)
}

function readPreferences(): SplashPreference[] {
  try {
    return JSON.parse(persistentStore.get(STORE_KEY) ?? '[]').filter(Boolean)
  } catch (error) {
    console.error('Failed to parse Embedded Screen:', error)
    return []
  }
}
