import { LoadState } from '@/unit/site/unitsState'
import { useUnit } from '../site/UnitProvider'
import { UnitsGuard, type UnitsGuardProps } from './UnitsGuard'

/** `UnitsGuard` for the site that the user is logged in to. */
export function SiteGuard(props: Pick<UnitsGuardProps, 'isFullPage' | 'children'>) {
  const { units, loadState, loadError } = useUnit()
  return (
    <UnitsGuard
      {...props}
      isLoading={loadState !== LoadState.DONE}
      isFailed={Boolean(loadError)}
      units={units}
      onRetry={() => location.reload()}
    />
  )
}
