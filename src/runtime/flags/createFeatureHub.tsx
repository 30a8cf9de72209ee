import { createContext, type PropsWithChildren, use, useEffect, useMemo, useState } from 'react'
import {
  createFlagClient,
  createLocalFeatureRepository,
  type FlagClient,
  type FlagMap,
  type FlagName,
} from './flagClient'
import { readFlagsFile } from './flagsFile'
import type { SegmentationValues } from './segmentation'
import { useServiceFlags } from './useServiceFlags'

export interface FeatureHubContextValue {
  /** Guards and menu filters read it directly, and so see no overrides. Empty until `isReady`. */
  client: FlagClient
  localClient: FlagClient
  isReady: boolean
  hasFlagService: boolean
  setSegmentationData: (values: SegmentationValues) => void
}

interface ProviderProps {
  url?: string
  apiKey?: string
  pollingInterval?: number
  useRemoteApi?: boolean
}

/** A flag context with its provider and accessors, over a flags file's address or a flag map. */
export function createFeatureHub(source: string | FlagMap) {
  const FeatureHubContext = createContext<FeatureHubContextValue | undefined>(undefined)
  FeatureHubContext.displayName = 'FeatureHub'

  function FeatureHubProvider({ children, ...props }: PropsWithChildren<ProviderProps>) {
    return <FeatureHubContext value={useFlagSources(source, props)}>{children}</FeatureHubContext>
  }

  function useFeatureHub() {
    const value = use(FeatureHubContext)
    if (!value) throw new Error('useFeatureHub must be used inside a FeatureHub Provider')
    return value
  }

  function useFeatureFlag(name: FlagName) {
    const value = use(FeatureHubContext)
    if (!value) throw new Error('Not inside a featurehub context')
    if (!value.isReady) throw new Error('Featurehub is not ready')

    const isHeld = value.client.holds(name)
    useEffect(() => {
      if (!isHeld) console.warn(`Feature Flag "${name}" is missing from FeatureHub`)
    }, [isHeld, name])
    return (isHeld ? value.client : value.localClient).isEnabled(name)
  }

  return { FeatureHubProvider, FeatureHubContext, useFeatureHub, useFeatureFlag }
}

function useFlagSources(
  source: string | FlagMap,
  { url, apiKey, pollingInterval = 10_000, useRemoteApi = true }: ProviderProps,
): FeatureHubContextValue {
  const [localFlags, setLocalFlags] = useState(typeof source === 'string' ? undefined : source)
  useEffect(() => {
    if (typeof source === 'string') void readFlagsFile(source).then(setLocalFlags)
  }, [source])

  const access = useMemo(
    () =>
      localFlags && useRemoteApi && url && apiKey ? { url, apiKey, pollingInterval } : undefined,
    [localFlags, useRemoteApi, url, apiKey, pollingInterval],
  )
  const [segmentation, setSegmentationData] = useState<SegmentationValues>()
  const serviceFlags = useServiceFlags(access, segmentation)

  return useMemo(() => {
    const localClient = createLocalFeatureRepository(localFlags ?? {})
    return {
      client:
        typeof serviceFlags === 'object' ? createFlagClient('remote', serviceFlags) : localClient,
      localClient,
      isReady: localFlags !== undefined && serviceFlags !== undefined,
      hasFlagService: access !== undefined,
      setSegmentationData,
    }
  }, [localFlags, serviceFlags, access])
}
