import type { PropsWithChildren } from 'react'
import { AppLoadingScreen } from '@/app/routes/AppLoadingScreen'
import { AppRoutes } from '@/app/routes/AppRoutes'
import { ThemeProvider } from '@/design/foundation/theme/ThemeProvider'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { AlarmProvider } from '@/runtime/alarms/AlarmProvider'
import { FeatureHubProvider, useFeatureHub } from '@/runtime/flags/featureHub'
import { SCADAProvider } from '@/runtime/graphics-storage/SCADAProvider'
import { ModalProvider } from '@/runtime/modals/ModalProvider'
import { RequestCacheConfig } from '@/runtime/request-cache/RequestCacheConfig'
import { DataHashRouter } from '@/runtime/routing/DataHashRouter'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { getSetting, isEmbedded } from '@/runtime/settings/settings'
import { UnitProvider } from '@/runtime/site/UnitProvider'
import { ComposeProviders, type ProviderEntry } from './ComposeProviders'

/** Outermost first: each may use those before it. */
const RootProviders: ProviderEntry[] = [
  [
    FeatureHubProvider,
    {
      url: getSetting('FEATURE_HUB_URL'),
      apiKey: getSetting('FEATURE_HUB_API_KEY'),
      useRemoteApi: !isEmbedded,
    },
  ],
  [ThemeProvider, { theme: defaultTheme }],
  AuthProvider,
  SCADAProvider,
  RequestCacheConfig,
  AppStateProvider,
  DataHashRouter,
  UnitProvider,
  ModalProvider,
  AlarmProvider,
]

export function App() {
  return (
    <ComposeProviders providers={RootProviders}>
      <FeatureFlagGate>
        <AppRoutes />
      </FeatureFlagGate>
    </ComposeProviders>
  )
}

function FeatureFlagGate({ children }: PropsWithChildren) {
  return useFeatureHub().isReady ? children : <AppLoadingScreen />
}
