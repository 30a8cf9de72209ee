import { useMemo } from 'react'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { findUnitByHost } from '@/unit/devices/deviceAddress'
import type { DeviceFetcher } from '@/unit/devices/deviceFetchers'
import type { DeviceNode } from '@/unit/devices/deviceRecord'
import { fetchDeviceParameterValues } from '@/unit/devices/deviceValues'
import type { EquipmentRecord } from '@/unit/devices/equipment'
import { isIoOnlyDevice } from '@/unit/devices/predicates'
import { withoutReadings } from '@/unit/menus/listTarget'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { isSessionLost, isXmlError } from '@/unit/wire/xmlError'
import { type StatusRecord, toStatusRecord } from './rules/statusRecord'

export const STATUS_POLL = { intervalMs: 2000 }

export interface StatusSource<Polled extends EquipmentRecord> {
  /** Tells this view's entry in the request cache from the others. */
  fetchBaseKey: string
  fetchFn: DeviceFetcher<Polled>
  /** The device as its list had it: shown until the first answer. */
  initialData: Polled
  units: readonly UnitRecord[]
}

export interface StatusBundle<Polled extends EquipmentRecord = EquipmentRecord> {
  /** Until the parameter values have arrived or failed. */
  isLoading: boolean
  /** Until the record's first read has succeeded or failed. */
  isAwaited: boolean
  /** The record, with only the parameters that it brings along. */
  polled: StatusRecord<Polled>
  /** The record, with the parameters of every source. */
  working: StatusRecord<Polled>
}

/** The two polls of a status view: the device's record, and its parameter values. */
export function useDeviceStatus<Polled extends EquipmentRecord>(source: StatusSource<Polled>) {
  const { fetchBaseKey, fetchFn, initialData, units } = source
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const device = identityOf(initialData)
  const unit = findUnitByHost(units, device)

  // Only the device's own unit: another one that is away must not freeze this view.
  const detail = usePoll(
    [fetchBaseKey, device.id, url, device, user, unit ? [unit] : []],
    (key, isBackground) => fetchFn([...key, isBackground]),
    STATUS_POLL,
  )
  const parameters = usePoll(
    unit && ['parameter_values', getUnitUrl(url, unit), device, user],
    ([, ...key], isBackground) =>
      fetchDeviceParameterValues([...key, isBackground]).catch((error) => {
        // The unit's refusal is no news for a device that has no controller.
        if (isIoOnlyDevice(device) && !isSessionLost(error)) return []
        throw error
      }),
    STATUS_POLL,
  )

  const record = detail.data ?? initialData
  const isLoading = Boolean(unit) && !parameters.data && !parameters.error
  const isAwaited = !detail.data && !detail.error
  // Later they would pass for readings, under the time of a poll that did not bring them.
  const listed = !detail.data || isLoading ? initialData : undefined
  const bundle = useMemo<StatusBundle<Polled>>(
    () => ({
      isLoading,
      isAwaited,
      polled: toStatusRecord(record),
      working: toStatusRecord(record, parameters.data, listed),
    }),
    [isLoading, isAwaited, record, parameters.data, listed],
  )

  // A device without parameters fails that read at every poll, or its unit refuses it: no warning.
  const hasParameters = parameters.data
    ? parameters.data.length > 0
    : Boolean(device.device_id) && !isXmlError(parameters.error)
  const error = detail.error ?? (hasParameters ? parameters.error : undefined)
  return {
    bundle,
    error,
    unreadUnits: error && unit ? [getUnitLabelText(unit)] : [],
    isRefreshing: detail.isRefreshing || (hasParameters && parameters.isRefreshing),
    refresh: detail.refresh,
    /** When the oldest of what is shown was read. */
    readAt:
      detail.readAt && Math.min(detail.readAt, (hasParameters && parameters.readAt) || Infinity),
  }
}

/** Fit for a cache key: with its readings, every visit would leave another entry behind. */
function identityOf(device: DeviceNode): DeviceNode {
  const { id, groupType, deviceType, unit, name, device_id, modelname, ordernum } = device
  const catalogue = { name, device_id, modelname, ordernum }
  return { ...withoutReadings(device), id, groupType, deviceType, unit, ...catalogue }
}
