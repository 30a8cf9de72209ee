import {
  BrowserPollingService,
  type ClientContext,
  EdgeFeatureHubConfig,
  FeatureHubPollingClient,
  Readyness,
  type StrategyAttributeDeviceName,
  type StrategyAttributePlatformName,
} from 'featurehub-javascript-client-sdk'
import { toFeatureHubDevice, toFeatureHubPlatform } from './deviceDetection'
import { FLAG_NAMES, type FlagMap } from './flagClient'
import type { SegmentationValues } from './segmentation'

export interface FlagServiceAccess {
  url: string
  apiKey: string
  pollingInterval: number
}

interface Listeners {
  /** Called when the service has first answered, and after every change. */
  onFlags: (flags: FlagMap) => void
  /** The service has refused the key; it is not asked again. */
  onFailed: () => void
}

// The library would keep its last answer in the persistent store, under a name that holds the key,
// and start every connection from it: with flags that were meant for another user or unit.
BrowserPollingService.localStorageRequestor = () => ({ getItem: () => null, setItem: () => {} })

/** Polls the flag service for one set of context attributes, until the returned function is called. */
export function connectFlagService(
  { url, apiKey, pollingInterval }: FlagServiceAccess,
  values: SegmentationValues | undefined,
  { onFlags, onFailed }: Listeners,
) {
  const config = new EdgeFeatureHubConfig(url, apiKey)
  config.edgeServiceProvider(
    (repository) => new FeatureHubPollingClient(repository, config, pollingInterval),
  )
  const context = config.newContext()
  if (values) setAttributes(context, values)
  context.build()

  // An answer that is on its way still reaches the listeners after the close.
  let isClosed = false
  function close() {
    isClosed = true
    config.close()
  }

  function report() {
    if (isClosed) return
    if (config.readiness === Readyness.Ready) {
      const held = FLAG_NAMES.filter((name) => context.feature(name).exists)
      onFlags(Object.fromEntries(held.map((name) => [name, context.isEnabled(name)])))
    } else if (config.readiness === Readyness.Failed) {
      close()
      onFailed()
    } else {
      console.warn('FeatureHub: Connection not ready yet!')
    }
  }

  config.addReadinessListener(report, true)
  for (const name of FLAG_NAMES) {
    context.feature(name).addListener(() => config.readiness === Readyness.Ready && report())
  }
  return close
}

function setAttributes(context: ClientContext, values: SegmentationValues) {
  context.device(toFeatureHubDevice(values) as StrategyAttributeDeviceName)
  context.platform(toFeatureHubPlatform(values) as StrategyAttributePlatformName)
  for (const [name, value] of Object.entries(values)) {
    if (Array.isArray(value)) {
      if (value.length > 0) context.attributeValues(name, value.map(String))
    } else if (value) {
      context.attributeValue(name, String(value))
    }
  }
}
