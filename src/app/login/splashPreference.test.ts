import { expect, test, vi } from 'vitest'
import { persistentStore } from '@/lib/stores'
import { readSplashPreference, writeSplashPreference } from './splashPreference'

test.each(['[{', '{}', '[null]'])('each host keeps its own choice, also after %s', (damaged) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  persistentStore.set('splashScreen', damaged)
  expect(readSplashPreference('a.test', 'showAgain')).toBeNull()

  writeSplashPreference('a.test', { showAgain: true })
  writeSplashPreference('a.test:8080', { showAgain: true })
  writeSplashPreference('a.test', { showAgain: false })

  expect(readSplashPreference('a.test:8080', 'showAgain')).toBe(true)
  expect(persistentStore.getJson('splashScreen')).toEqual([
    { ip: 'a.test', showAgain: false },
    { ip: 'a.test:8080', showAgain: true },
  ])
})
