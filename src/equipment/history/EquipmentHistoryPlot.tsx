import { memo, use, useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { isDeepEqual } from '@/lib/equality'
import { useSteady } from '@/runtime/hooks/useSteady'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { findUnitByHost } from '@/unit/devices/deviceAddress'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import type { HistoryPoint, HistorySeries } from '@/unit/history/pointHistory'
import { withoutReadings } from '@/unit/menus/listTarget'
import { isNewerGeneration } from '@/unit/site/generations'
import { TileSection } from '../panels/TileSection'
import { EquipmentHistoryChart } from './EquipmentHistoryChart'
import { type HistorySource, probeHistory, readCurrentValue, readHistoryPage } from './historyReads'
import { type HistoryDevice, hasNumber, hasOnlineCompressor, isOffline } from './historyRules'
import { PolledDevice } from './PolledDevice'

interface EquipmentHistoryPlotProps {
  device: HistoryDevice
  isSmall?: boolean
  /** In place of the device's main value. */
  param?: { vid?: string; name?: string }
  /** Despite its name: the section starts open unless this is false. */
  isCollapsed?: boolean
}

const PAGE_INTERVAL_MS = 10_000
const TREND_INTERVAL_MS = { newer: 5000, older: 10_000 }

/** A device's last hours, page by page; for a device that logs nothing, its value from now on. */
export const EquipmentHistoryPlot = memo(function EquipmentHistoryPlot(
  props: EquipmentHistoryPlotProps,
) {
  const { device, param } = props
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const unit = findUnitByHost(useUnit().units, device)
  if (!unit || !user) return null

  const source = { url, unit, user, device: withoutReadings(device), ...param }
  // Another device or parameter starts on the newest page, with no points of the former.
  return <HistorySection key={JSON.stringify([source.device, param])} {...props} source={source} />
}, isDeepEqual)

function HistorySection(props: EquipmentHistoryPlotProps & { source: HistorySource }) {
  const { source, device, isSmall, param, isCollapsed = true } = props
  const { t } = useTranslation()
  const { xs, md } = spacingPx(useTheme())
  const [page, setPage] = useState(0)
  const probe = usePoll(['read_device_history', source], ([, source]) => probeHistory(source))

  // What an earlier visit left may be hours old.
  const isProbing = probe.isRefreshing || !(probe.data || probe.error)
  const logsNothing = !isProbing && !hasNumber(probe.data ?? [])
  const current = { ...device, ...use(PolledDevice) }
  // A trend outlasts an outage, which shows as a gap in it.
  const isLive =
    logsNothing && [device, current].some((one) => one.online !== '0' && hasOnlineCompressor(one))
  const look = { isSmall, deviceLabel: param?.name || device.name, isOffline: isOffline(current) }

  function drawChart() {
    if (isProbing) return <EquipmentHistoryChart {...look} series={undefined} />
    if (!isLive) {
      return <PagedDeviceHistoryChart {...{ source, look, page, setPage }} newest={probe.data} />
    }
    const { deviceType, id } = device
    return deviceType && <LiveValueHistoryChart {...{ source, look, deviceType, id }} />
  }

  if (isLive && !device.deviceType) return null
  return (
    <TileSection
      name="EquipmentHistoryPlot"
      title={t('t153')}
      defaultOpen={isCollapsed}
      contentStyles={{ px: xs, py: isSmall ? xs : md }}
    >
      {drawChart()}
    </TileSection>
  )
}

interface ChartProps {
  source: HistorySource
  look: { isSmall?: boolean; deviceLabel?: string; isOffline: boolean }
}

function PagedDeviceHistoryChart(
  props: ChartProps & {
    page: number
    setPage: (page: number) => void
    /** What the probe brought, to draw until the page has been read with its further sections. */
    newest: HistorySeries[] | undefined
  },
) {
  const { source, look, page, setPage, newest } = props
  const { data, error, isRefreshing } = usePoll(
    ['history page', source, page],
    ([, source, page], isBackground) => readHistoryPage(source, page, isBackground),
    { intervalMs: look.isOffline ? undefined : PAGE_INTERVAL_MS, keepsPreviousData: true },
  )
  // Most devices have one series, which is not drawn again when the page brings it a second time.
  const series = useSteady(data ?? (page === 0 ? newest?.slice(0, 1) : undefined))

  return (
    <EquipmentHistoryChart
      {...look}
      {...{ series, page, isRefreshing }}
      hasFailed={Boolean(error)}
      onPageChange={setPage}
    />
  )
}

/** Reads into an entry of its own: a change of the device tree would reload the page around it. */
function LiveValueHistoryChart(props: ChartProps & { deviceType: DeviceTypeName; id?: string }) {
  const { source, look, deviceType, id } = props
  const { units } = useUnit()
  const [points, setPoints] = useState<HistoryPoint[]>([])
  const { error } = usePoll(
    ['live trend', source, deviceType, id],
    async ([, ...read]) => ({ value: await readCurrentValue(...read) }),
    {
      intervalMs: TREND_INTERVAL_MS[isNewerGeneration(units) ? 'newer' : 'older'],
      onAnswer: ({ value }) => setPoints(withPoint(value)),
    },
  )

  // No line is drawn across the time in which the unit was away.
  const hasFailed = Boolean(error)
  useEffect(() => {
    if (hasFailed) setPoints(withPoint(Number.NaN))
  }, [hasFailed])

  const series = useMemo(() => (points.length > 0 ? [{ points }] : undefined), [points])
  return <EquipmentHistoryChart {...look} {...{ series, hasFailed }} />
}

function withPoint(value: number) {
  const time = Date.now()
  return (points: HistoryPoint[]) => [...points, { value, state: '', index: points.length, time }]
}
