import { afterEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { FixedFlags } from '../../../testing/FixedFlags'
import { useFeatureFlag, useFeatureHub } from './featureHub'

vi.mock('../settings/settings', () => ({ isExperimental: true, staticFileUrl: String }))
afterEach(() => localStorage.clear())

test.each([
  ['{"DeviceIntegration":true}', true],
  ['{"History":true}', false],
  ['"DeviceIntegration"', false],
  ['null', false],
  ['{broken', false],
])('the overrides %s give screens %s, and guards nothing', async (stored, expected) => {
  localStorage.setItem('featureFlagOverrides', stored)
  const { result } = await renderHook(
    () => [
      useFeatureFlag('DeviceIntegration'),
      useFeatureHub().client.isEnabled('DeviceIntegration'),
    ],
    { wrapper: FixedFlags },
  )
  expect(result.current).toEqual([expected, false])
})
