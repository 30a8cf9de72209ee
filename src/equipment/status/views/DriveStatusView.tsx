/*
 * Polls a drive through the general device fetcher and shows its summary above the chart; the
 * summary reads `working`, so parameter values from the separate poll count as well as the
 * record's own.
 */
import { fetchDeviceValue } from '@/unit/devices/deviceFetchers'
import { StatusPanels } from '../blocks/panels'
import { SetSummary } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { summarizeDrive } from '../rules/summarySets'

export function DriveStatusView({ chart, ...source }: StatusViewProps) {
  return (
    <DeviceDataFetcher fetchBaseKey="device_value" fetchFn={fetchDeviceValue} {...source}>
      {({ working, isLoading }) => (
        <>
          <SetSummary {...summarizeDrive(working)} isLoading={isLoading} />
          <StatusPanels>{chart}</StatusPanels>
        </>
      )}
    </DeviceDataFetcher>
  )
}
