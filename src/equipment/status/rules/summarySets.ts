/*
 * Picks the parameters for a device's summary band and arranges them as a main value and up to two
 * columns. Each exported function chooses where to search, in the record's parameters, its details
 * or both, and which set of entries to use. `cut` divides that set by its column starts and
 * `summarize` looks the entries up, so rows follow the order of the set, not the device's. Where
 * the control status is shown too, `withControlValue` wraps `summarize` and puts it first.
 */
import { toArray } from '@/lib/lists'
import { getDeviceDetails } from '@/unit/devices/details'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { findStatusParameters, prependControlValue } from './lookups'
import {
  COLUMN_STARTS,
  getStatusParameterSet,
  EquipmentStatusParamsKey as Key,
  type ParameterSet,
} from './parameterSets'
import { isOffline, type StatusParameter, type StatusRecord } from './statusRecord'

// Which of a device's parameters stand where in the summary band, while its view's flag is on.

export interface Summary {
  main: StatusParameter | undefined
  primary: readonly StatusParameter[]
  secondary?: readonly StatusParameter[]
  isOffline: boolean
  /** To draw while it is not known which ones the device has. */
  blankRows?: Pick<Summary, 'primary' | 'secondary'>
}

export function summarizeCase(device: StatusRecord): Summary {
  const { primary, main, ...summary } = summarize(device, device.parameters, cut(Key.CASE))
  // Three found rows are kept so that CPT makes the fourth: if all four entries are present,
  // `evapouttemp1` is dropped.
  return {
    ...summary,
    main: main?.value ? main : ownValueOf(device),
    primary: [...primary.slice(0, 3), { name: 'CPT', value: device.cpt }],
    blankRows: BLANK_ROWS,
  }
}

export function summarizeSuction(device: StatusRecord): Summary {
  const [chilled, frozen] = [cut(Key.MT_SUCTION), cut(Key.LT_SUCTION)]
  const both = {
    main: chilled.main,
    primary: [...chilled.primary, ...frozen.primary],
    secondary: [...chilled.secondary, ...frozen.secondary],
  }
  // Any other `suction` gets both sets, and a tag in both is found twice. The row limit then
  // applies: of `pc po sd ss po sd ss` the first five stay.
  const sections = (device.suction === '1' && chilled) || (device.suction === '2' && frozen) || both
  // Details stand first, so they win over a parameter with the same tag.
  return withControlValue(device, [...detailsOf(device), ...device.parameters], sections)
}

export function summarizeCondenser(device: StatusRecord): Summary {
  return withControlValue(device, detailsOf(device), cut(Key.CONDENSER))
}

export function summarizeHpControl(device: StatusRecord): Summary {
  return withControlValue(device, detailsOf(device), cut(Key.HP_CONTROL))
}

export function summarizeReceiver(device: StatusRecord): Summary {
  const details = detailsOf(device)
  // Opens only the first detail that has details of its own.
  const nested = toArray(
    details.find((detail) => detail.devicedetails)?.devicedetails?.devicedetail,
  )
  return withControlValue(device, [...details, ...nested], cut(Key.RECEIVER_CONTROL))
}

export function summarizeHeatReclaim(device: StatusRecord): Summary {
  return withControlValue(device, detailsOf(device), cut(Key.HEAT_RECLAIM))
}

export function summarizeTapWater(device: StatusRecord): Summary {
  return withControlValue(device, detailsOf(device), cut(Key.TAP_WATER))
}

export function summarizeDrive(device: StatusRecord): Summary {
  const { main, primary, isOffline } = summarize(device, device.parameters, cut(Key.DRIVES))
  // No `secondary`, as the drive set ends where that column would begin, and five blank rows to
  // match its five primary entries.
  return {
    main: main?.value ? main : ownValueOf(device),
    primary: primary.filter(({ name, value }) => name || value),
    isOffline,
    blankRows: { primary: [{}, {}, {}, {}, {}] },
  }
}

/** What stands for the main parameter of a device that cannot be asked for it. */
function ownValueOf({ value }: StatusRecord): StatusParameter {
  // A message key in place of a name; `toParameterRow` knows it by its form.
  return { name: 't133', value }
}

const MOST_PRIMARY_ROWS = 4
const MOST_SECONDARY_ROWS = 5

/** As many as most devices have, so that the band does not jump when they come. */
const BLANK_ROWS = { primary: [{}, {}, {}, {}], secondary: [{}, {}, {}, {}] }

/** Of the `main` entries, the first that the device has is shown. */
type Sections = Record<'main' | 'primary' | 'secondary', ParameterSet>

/**
 * With the condenser's 3 and 6, entries 0 to 2 are `main`, 3 to 5 `primary` and the rest
 * `secondary`.
 */
function cut(key: keyof typeof COLUMN_STARTS): Sections {
  const [primaryFrom, secondaryFrom] = COLUMN_STARTS[key]
  const set = getStatusParameterSet(key)
  return {
    main: set.slice(0, primaryFrom),
    primary: set.slice(primaryFrom, secondaryFrom),
    secondary: set.slice(secondaryFrom),
  }
}

function summarize(device: StatusRecord, known: StatusParameter[], sections: Sections): Summary {
  const [main] = findStatusParameters(sections.main, known)
  return {
    main,
    primary: findStatusParameters(sections.primary, known),
    secondary: findStatusParameters(sections.secondary, known).slice(0, MOST_SECONDARY_ROWS),
    isOffline: isOffline(device),
    blankRows: main ? undefined : BLANK_ROWS,
  }
}

function withControlValue(...read: Parameters<typeof summarize>): Summary {
  const [{ status }] = read
  const { primary, ...summary } = summarize(...read)
  // Cut after prepending, so that a control value pushes out the fourth row instead of adding a
  // fifth.
  return { ...summary, primary: prependControlValue(status, primary).slice(0, MOST_PRIMARY_ROWS) }
}

function detailsOf({ devicedetails }: Pick<DeviceRecord, 'devicedetails'>) {
  return getDeviceDetails({ devicedetails }) ?? []
}
