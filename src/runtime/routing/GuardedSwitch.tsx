import { createContext, type ReactNode, use } from 'react'
import { matchPath, useLocation, useRoutes } from 'react-router'

export interface GuardedRoute {
  /** A whole pattern from the root. Unless `exact`, it also matches the paths below it. */
  path: string
  exact?: boolean
  guard?: () => boolean
  element: ReactNode
}

/** The pattern of the route that the reader is drawn in. */
export const EnclosingPatternContext = createContext('/')

/**
 * Draws the first route that matches and whose guard passes; the router's own switch would rank
 * them instead. Routes with the same kind of element share one instance of it.
 */
export function GuardedSwitch({ routes }: { routes: GuardedRoute[] }) {
  const route = findRoute(routes, useLocation().pathname)
  return route && <RouteScope {...route} />
}

export function findRoute<Route extends Omit<GuardedRoute, 'element'>>(
  routes: Route[],
  pathname: string,
) {
  return routes.find(
    ({ path, exact = false, guard }) =>
      matchPath({ path, end: exact }, pathname) && (guard?.() ?? true),
  )
}

/** Hands the route's parameters to `useParams`. The router wants nested patterns relative. */
function RouteScope({ path, element }: GuardedRoute) {
  const ownSegments = segmentsOf(path).slice(segmentsOf(use(EnclosingPatternContext)).length)
  return useRoutes([
    {
      path: [...ownSegments, '*'].join('/'),
      element: <EnclosingPatternContext value={path}>{element}</EnclosingPatternContext>,
    },
  ])
}

function segmentsOf(pattern: string) {
  return pattern.split('/').filter((segment) => segment !== '' && segment !== '*')
}
