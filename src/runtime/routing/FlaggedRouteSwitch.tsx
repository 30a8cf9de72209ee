import { type ElementType, use } from 'react'
import { generatePath, useLocation, useParams } from 'react-router'
import { CodeOnItsWay } from '@/design/components/page-state/DelayedSpinner'
import { useFeatureHub } from '../flags/featureHub'
import type { FlagName } from '../flags/flagClient'
import { EnclosingPatternContext, type GuardedRoute, GuardedSwitch } from './GuardedSwitch'
import { PromptSuspense } from './PromptSuspense'
import { Redirect } from './useRedirect'

export interface RouteEntry {
  /** A pattern of the path table, at or below the page's own. */
  path: string
  component: ElementType
  props?: object
  flag?: FlagName
  exact?: boolean
}

interface Props {
  routes: RouteEntry[]
  /** Sends the page's bare path on to the first entry, whatever that entry's flag says. */
  redirectToIndex?: boolean
}

/** The switch of a page that routes inside itself. It is empty where no entry applies. */
export function FlaggedRouteSwitch({ routes, redirectToIndex = true }: Props) {
  const { client } = useFeatureHub()
  const { pathname } = useLocation()
  const pagePattern = use(EnclosingPatternContext)

  const guarded = routes.map(
    ({ path, component: Screen, props, flag, exact = true }): GuardedRoute => ({
      path,
      exact,
      guard: () => !flag || client.isEnabled(flag),
      // The router would keep the last screen until the next one's code has come, as if the click had
      // done nothing. Entries of one component share it, and so its state.
      element: (
        <PromptSuspense
          key={routes.findIndex(({ component }) => component === Screen)}
          fallback={<CodeOnItsWay />}
        >
          <Screen {...props} />
        </PromptSuspense>
      ),
    }),
  )
  const [index] = routes
  if (redirectToIndex && index) {
    guarded.unshift({
      path: pagePattern,
      exact: true,
      guard: () => !pathname.endsWith('/'),
      element: <RedirectToPattern pattern={index.path} />,
    })
  }
  return <GuardedSwitch routes={guarded} />
}

function RedirectToPattern({ pattern }: { pattern: string }) {
  return <Redirect to={generatePath(pattern, useParams())} />
}
