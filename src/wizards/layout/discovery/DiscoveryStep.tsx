/*
 * Shows the scan result held by the layout provider and fetches it on entry if none is held. First
 * read, refresh and rescan all end in `readScan`, which stores the result in the provider; the
 * table rows are then derived from there. Reads that finish after the wizard's signal has been
 * aborted change nothing and give no notice.
 */
import { useEffect, useEffectEvent, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useModal } from '@/runtime/modals/useModal'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { getRowsInUse, isSubRow } from '@/unit/layout/discovery'
import { LayoutFlowTitle } from '../../window/LayoutFlowTitle'
import { ERROR_NOTICE } from '../../window/useFailureNotice'
import { useWizardSignal } from '../../window/useWizardSignal'
import { useRefriglayout } from '../RefrigLayoutProvider'
import { useScanFetch } from '../useScanFetch'
import { DiscoveryTable } from './DiscoveryTable'
import { DiscoveryToolbar } from './DiscoveryToolbar'
import { NetworkRescanDialog } from './NetworkRescanDialog'

/** What the unit has found on its networks. It is read anew on every entry, and never cached. */
export function DiscoveryStep() {
  const { t } = useTranslation()
  const { showError, showSuccess } = useNotices()
  const { unit, isHvac, scan, isOfflineProgramming, update } = useRefriglayout()
  const fetchScan = useScanFetch()
  const getSignal = useWizardSignal()

  // The check comes after the await, because the wizard may be aborted while the fetch is under
  // way. The rescan dialog passes a check of its own instead of the default.
  async function readScan(isCancelled = () => getSignal().aborted) {
    const scan = await fetchScan()
    if (!isCancelled()) update({ scan })
  }

  // The flag does not alter the read, only the notices: a refresh reports success and the reason
  // for a failure, while a first read succeeds silently and fails with a general text.
  const read = useUserCommand((_isRefresh: boolean) => readScan(), {
    failureNotice: false,
    onSuccess(_, isRefresh) {
      if (isRefresh && !getSignal().aborted) showSuccess('t3346', { title: 't3123' })
    },
    onFailure(error, isRefresh) {
      if (getSignal().aborted) return
      if (isRefresh) showError(describeFailure(error, t), { ...ERROR_NOTICE, title: 't3347' })
      else showError('t3349', ERROR_NOTICE)
    },
  })
  // Also serves as the refresh of the display below, so a retry there counts as a first read.
  const readFirst = async () => void (await read.run(false))
  // An effect event sees the current `scan` without being a dependency, so storing a result does
  // not set the effect off again.
  const onEntry = useEffectEvent(() => scan ?? readFirst())
  useEffect(() => void onEntry(), [])

  // Counts the unfiltered rows. The toolbar therefore stays usable when the offline setting
  // filters every row out of the table.
  const hasRows = Boolean(scan?.discoveryTableData.length)
  const rescanTitle = t(hasRows ? 't512' : 't768')
  const [rescan] = useModal(NetworkRescanDialog, { unit, title: rescanTitle, readScan })

  // Stays undefined until there is a scan, which is distinct from an empty list after filtering.
  // Sub-rows are dropped last, from the rows in use.
  const rows = useMemo(() => {
    const inUse = scan && getRowsInUse(scan.discoveryTableData, isOfflineProgramming)
    return inUse?.filter((row) => !isSubRow(row))
  }, [scan, isOfflineProgramming])

  return (
    <>
      <LayoutFlowTitle title={t('t3343')} subTitle={t('t3352')} />
      <DiscoveryToolbar
        {...{ hasRows, rescanTitle }}
        onRefresh={() => void read.run(true)}
        onRescan={rescan}
      />
      <Div flex="1 1 0">
        <PollDisplay
          poll={{
            data: rows,
            error: !scan && read.error,
            isRefreshing: read.isRunning,
            refresh: readFirst,
          }}
          emptyText={t('t3351')}
        >
          {(rows) => <DiscoveryTable {...{ rows, isHvac }} />}
        </PollDisplay>
      </Div>
    </>
  )
}
