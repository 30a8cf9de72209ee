import { usePersistentValue } from '../hooks/usePersistentValue'
import { isExperimental } from '../settings/settings'
import { createFeatureHub } from './createFeatureHub'
import type { FlagMap, FlagName } from './flagClient'
import { getFlagsFileUrl } from './flagsFile'

const featureHub = createFeatureHub(getFlagsFileUrl())

export const { FeatureHubProvider, FeatureHubContext, useFeatureHub } = featureHub

/** How screens read a flag. In an experimental build the user's stored override wins. */
export function useFeatureFlag(name: FlagName) {
  const value = featureHub.useFeatureFlag(name)
  const [overrides] = usePersistentValue<FlagMap | null>('featureFlagOverrides', {})
  const override = isExperimental ? overrides?.[name] : undefined
  return override === undefined ? value : Boolean(override)
}
