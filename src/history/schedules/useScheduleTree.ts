/*
 * Reads what a unit has schedules for and shapes it into the nodes of the tree. Devices, lighting
 * zones and HVAC units are three separate polls, so one that is slow or fails leaves the other
 * groups usable. The polls are returned beside the nodes, so that callers can wait for them,
 * report their failure or refresh them.
 */
import { useEffect, useEffectEvent, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useNotices } from '@/runtime/hooks/useNotices'
import { type Poll, usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { fetchDevicesByType, GET_DEVICES_BY_TYPE } from '@/unit/devices/deviceLists'
import {
  annotateRefrigerationPacks,
  buildRefrigerationScheduleNodes,
} from '@/unit/schedules/refrigerationNodes'
import { fetchHvacUnits, fetchLightingZones } from '@/unit/schedules/scheduleReads'
import { ScheduleTreeId, type ScheduleTreeNode } from '@/unit/schedules/vocabulary'
import { getUnitLabel, type UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { isSessionLost } from '@/unit/wire/xmlError'

/** Schedules seldom change: they are read when they are opened, and again by Retry. */
export const READ_ONCE = { skipsRetries: true }

export type ScheduleTree = ReturnType<typeof useScheduleTree>

/** All that a unit has schedules for. Each group fills in as its own read arrives. */
export function useScheduleTree(unit: UnitRecord) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url: loginUrl } = useXmlUrl()
  const url = getUnitUrl(loginUrl, unit)
  const unitLabel = getUnitLabel({ addr: unit.unit_addr, name: unit.unit_name })

  // Has no failure notice here, unlike the other two: `useScheduleData` needs this poll for every
  // item and reports its failure there.
  const devices = usePoll(
    [GET_DEVICES_BY_TYPE, 'schedules', url, user],
    () => fetchDevicesByType([loginUrl, 'refrig', user, [unit]]),
    READ_ONCE,
  )
  const zones = usePoll(
    ['lighting zones', url, user],
    () => fetchLightingZones(url, user),
    READ_ONCE,
  )
  const hvacUnits = usePoll(['HVAC units', url, user], () => fetchHvacUnits(url, user), READ_ONCE)
  useFailureNotice(zones, t('t4441', { unit: unitLabel }))
  useFailureNotice(hvacUnits, t('t4442', { unit: unitLabel }))

  // Kept by `useMemo` because `useScheduleData` lists the result among the dependencies of its
  // rows. A new array on each render would build those rows anew each time.
  const refrigerations = useMemo(
    () => buildRefrigerationScheduleNodes(annotateRefrigerationPacks(devices.data ?? []), t),
    [devices.data, t],
  )
  // Stands in for the zones when their list could not be read, so that the group still has
  // something to open. Opening it makes the page read the list again.
  const firstZone: ScheduleTreeNode = {
    id: ScheduleTreeId.FIRST_ZONE,
    name: t('t3195'),
    glyph: 'MISC_ON_OFF',
  }
  const nodes: ScheduleTreeNode[] = [
    {
      id: ScheduleTreeId.STORE,
      name: t('t3063'),
      glyph: 'HOME',
      items: [
        { id: ScheduleTreeId.STORE_HOURS, name: t('t3193'), glyph: 'OPENING_HOURS' },
        { id: 'store-holidays', name: t('t3194'), glyph: 'HOLIDAY_UMBRELLA' },
      ],
    },
    { id: 'refrigeration-0', name: t('t150'), glyph: 'REFRIGERATION', items: refrigerations },
    {
      id: ScheduleTreeId.LIGHTING,
      name: t('t109'),
      glyph: 'LIGHTING',
      items: zones.error ? [firstZone] : zones.data,
    },
    { id: ScheduleTreeId.HVAC, name: t('t87'), glyph: 'HVAC', items: hvacUnits.data },
  ]
  // `url` is the address of this unit, not the login address. The location hook compares it with
  // the one noted in the history to tell units apart.
  return { url, unitLabel, nodes, refrigerations, devices, zones, hvacUnits }
}

/** An empty group would pass for a unit that has none. */
function useFailureNotice({ error, isRefreshing }: Poll<ScheduleTreeNode[]>, text: string) {
  const { showError } = useNotices()
  // An effect event reads the latest text without making it a dependency, so a change of language
  // does not repeat the notice.
  const tell = useEffectEvent(() => showError(text, { title: 't951' }))
  // Falls back to `false` during a refresh. A retry that fails again thus changes the value twice,
  // and the notice is shown once more. A lost session gives no notice here.
  const failure = !isRefreshing && !isSessionLost(error) && error
  useEffect(() => {
    if (failure) tell()
  }, [failure])
}
