import { pause } from '@/lib/pause'
import { fetchConfigureStatus, fetchNetworkScanStatus, type LayoutTarget } from './commands'
import { NetworkScanStatus } from './enumerations'
import { toCount } from './layoutRow'

export interface ScanProgress {
  stage: 'scanning' | 'verifying'
  node: number
}

/** The unit answered, and its answer says that the work failed. The message is its reason, if any. */
export class UnitWorkError extends Error {
  override name = 'UnitWorkError'
}

const STATUS_INTERVAL_MS = 10_000

/** Follows a scan of the networks until it ends, or until nobody waits for it any more. */
export async function waitForNetworkScan(
  target: LayoutTarget,
  onProgress: (progress: ScanProgress) => void,
  isCancelled: () => boolean,
) {
  while (!isCancelled()) {
    const { scan_status, max_nodes } = await fetchNetworkScanStatus(target)
    const status = toCount(scan_status)
    if (status === NetworkScanStatus.IONET_NORM) {
      if (!max_nodes) throw new UnitWorkError()
      return
    }
    if (status > 0 && status <= toCount(max_nodes)) onProgress({ stage: 'scanning', node: status })
    else if (max_nodes && status > NetworkScanStatus.IONET_VERIFY_MIN) {
      onProgress({ stage: 'verifying', node: status - NetworkScanStatus.IONET_VERIFY_MIN })
    }
    await pause(STATUS_INTERVAL_MS)
  }
}

/** The same for a unit that configures itself. */
export async function waitForConfiguration(target: LayoutTarget, isCancelled: () => boolean) {
  while (!isCancelled()) {
    const { error, error2, error_msg, progress } = await fetchConfigureStatus(target)
    const percent = Number(progress || Number.NaN)
    const hasError = [error, error2].some((code) => Number(code ?? 0) !== 0)
    if (hasError || Number.isNaN(percent) || percent > 100) throw new UnitWorkError(error_msg)
    if (percent === 100) return
    await pause(STATUS_INTERVAL_MS)
  }
}
