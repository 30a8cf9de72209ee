/*
 * Measures the script loaded before login and holds it to a shared limit.
 */
import { expect } from 'vitest'
import { loadLoginScripts, SCRIPT_LIMIT_KB } from './support/firstLoad'
import { test } from './support/fixtures'

test('the script before login stays within its limit', async ({ prepareApp }) => {
  const { kilobytes } = await loadLoginScripts(await prepareApp())

  // Zero would mean nothing was measured.
  expect(kilobytes).toBeGreaterThan(0)
  expect(kilobytes).toBeLessThanOrEqual(SCRIPT_LIMIT_KB)
})
