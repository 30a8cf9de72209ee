import { useLayoutEffect } from 'react'
import { useMatch } from 'react-router'
import { styled } from '@/design/foundation/styling/styled'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { SuspensionAlert } from '@/runtime/page/SuspensionAlert'
import { routes } from '@/runtime/routing/routes'
import { useIsInstallationVersionAtLeast41 } from '@/runtime/session/useIsInstallationVersionAtLeast41'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { usePollingSuspended } from '@/runtime/site/usePollingSuspended'
import { useSelectedUnit } from '@/runtime/site/useSelectedUnit'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { withoutReadings } from '@/unit/menus/listTarget'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { HistoryImportView } from '../import/HistoryImportView'
import { useHistoryImport } from '../import/useHistoryImport'
import { HistoryContextProvider, NOTHING_CHOSEN, useHistoryContext } from '../state/HistoryContext'
import { DeviceHistory, UnitHistory } from './HistorySources'

/** Charts what a unit has logged, or a file of it; with a `device`, that device's points only. */
export function HistoryPage({ device }: { device?: DeviceRecord }) {
  return (
    <SiteGuard>
      {/* Another device starts with nothing of the former's. */}
      <HistoryContextProvider key={device && JSON.stringify(withoutReadings(device))}>
        {device ? <DeviceHistory device={device} /> : <HistoryViews />}
      </HistoryContextProvider>
    </SiteGuard>
  )
}

/** Outlasts the change between the live view and the import view. */
function HistoryViews() {
  const isHistoryImport = useMatch(routes.pages.history.historyImport) !== null
  const historyImport = useHistoryImport()
  const [unit, selectUnit] = useSelectedUnit()
  const url = getUnitUrl(useXmlUrl().url, unit)
  const isSuspended = usePollingSuspended(url, true, useIsInstallationVersionAtLeast41())

  const { update } = useHistoryContext().live
  // biome-ignore lint/correctness/useExhaustiveDependencies: another unit has other points
  useLayoutEffect(() => () => update({ ...NOTHING_CHOSEN, filterValue: '' }), [url, update])

  return (
    <Column>
      {isSuspended && <SuspensionAlert />}
      <Rest>
        {isHistoryImport ? (
          <HistoryImportView {...historyImport} />
        ) : (
          <UnitHistory {...{ url, unit, selectUnit }} />
        )}
      </Rest>
    </Column>
  )
}

const Column = styled('div')`
  display: flex;
  flex-direction: column;
  height: 100%;
`

const Rest = styled('div')`
  position: relative;
  flex: 1 1 0;
  min-height: 0;
`
