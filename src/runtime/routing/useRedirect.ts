import { useEffect, useEffectEvent } from 'react'
import { type Location, useLocation, useNavigate } from 'react-router'

/**
 * Replaces the location while there is a `target`, so that the browser's Back does not return. Unlike
 * the router's `Navigate`, it leads nobody back who has clicked on meanwhile.
 */
export function useRedirect(target: string | undefined, state?: unknown) {
  const navigate = useNavigate()
  const location = useLocation()
  const replace = useEffectEvent((to: string) => {
    if (isStillOpen(location)) void navigate(to, { replace: true, state })
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new location may have the same target
  useEffect(() => {
    if (target) replace(target)
  }, [target, location.key])
}

export function Redirect({ to }: { to: string }) {
  useRedirect(to)
  return null
}

/**
 * For an effect that replaces the location which it was drawn for. On a slow computer the browser hands
 * over the clicks that have come during a long drawing before React runs its effects.
 */
export function isStillOpen({ key }: Location) {
  // The router notes its key with each address that it makes.
  return (history.state?.key ?? key) === key
}
