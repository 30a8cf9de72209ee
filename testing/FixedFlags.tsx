import type { PropsWithChildren } from 'react'
import builtInFlags from '@/runtime/flags/feature-flags.json'
import { FeatureHubContext } from '@/runtime/flags/featureHub'
import { createLocalFeatureRepository, type FlagMap } from '@/runtime/flags/flagClient'

/** In place of the flag provider: ready at once, with `flags` laid over the shipped ones. */
export function FixedFlags({ flags, children }: PropsWithChildren<{ flags?: FlagMap }>) {
  const client = createLocalFeatureRepository({ ...builtInFlags, ...flags })
  const value = {
    client,
    localClient: client,
    isReady: true,
    hasFlagService: false,
    setSegmentationData() {},
  }
  return <FeatureHubContext value={value}>{children}</FeatureHubContext>
}
