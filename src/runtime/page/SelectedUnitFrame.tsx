/*
 * Stacks a page under the suspension warning of the selected unit. The session's URL and the unit
 * give the address whose polling state is asked for, and the warning stands only while that state
 * is suspended.
 */
import type { PropsWithChildren } from 'react'
import { Div } from '@/design/foundation/styling/primitives'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { useIsInstallationVersionAtLeast41 } from '../session/useIsInstallationVersionAtLeast41'
import { useXmlUrl } from '../session/useXmlUrl'
import { usePollingSuspended } from '../site/usePollingSuspended'
import { SuspensionAlert } from './SuspensionAlert'

/** The page of a screen with a unit selector, under a warning while that unit polls no devices. */
export function SelectedUnitFrame({ unit, children }: PropsWithChildren<{ unit?: UnitRecord }>) {
  const { url } = useXmlUrl()
  const canSuspend = useIsInstallationVersionAtLeast41()
  const isSuspended = usePollingSuspended(getUnitUrl(url, unit), true, canSuspend)
  // The warning keeps its place in the column, and the page gets what is left: a basis of 0 with
  // `minHeight` 0 lets it shrink below its content.
  return (
    <Div display="flex" flexDirection="column" height="100%">
      {isSuspended && <SuspensionAlert />}
      <Div position="relative" flex="1 1 0" minHeight={0}>
        {children}
      </Div>
    </Div>
  )
}
