/*
 * Turns the raw integers of logged points into the numbers and unit labels that are shown. One
 * table, keyed by a point's ptype, holds both the conversion and the label, and the preferences
 * choose between the two systems of units. Callers derive the flags from the preferences once and
 * pass them with each value, while labels are looked up from the preferences themselves. A type
 * that the table lacks keeps its raw value and gets no label.
 */
import { EMPTY_VALUE } from '@/lib/text'
import type { UnitPreferences } from '../site/preferences'
import type { HistoryQueryPoint } from './queries'

/** How a point's raw integer is to be shown: its `ptype`. */
enum ParameterType {
  PTYPE_BPCT = 1,
  PTYPE_FLOAT2 = 15,
  PTYPE_F2PCT = 16,
  PTYPE_F2PSI = 17,
  PTYPE_F2DEGF = 18,
  /** A difference of temperatures. */
  PTYPE_F2DEGFD = 19,
  PTYPE_F2PPM = 20,
  PTYPE_F2VOLT = 21,
  PTYPE_F2AMP = 22,
  PTYPE_F2KW = 23,
  PTYPE_F2KWH = 24,
  PTYPE_F2HZ = 25,
  PTYPE_F2GPM = 26,
  PTYPE_F2FPS = 27,
  PTYPE_F2PH = 28,
  PTYPE_FLOAT4 = 30,
  PTYPE_F4KW = 31,
  PTYPE_F4KWH = 32,
  PTYPE_SWPCT = 36,
  PTYPE_IKWH = 41,
  PTYPE_F2FC = 51,
}

/**
 * With all three false, values stay in Fahrenheit, PSI and footcandles.
 */
export interface UnitFlags {
  isBar: boolean
  isCelsius: boolean
  isLux: boolean
}

type Formats = Partial<UnitPreferences>

interface Presentation {
  /** Absent where the raw integer is the value. */
  convert?: (raw: number, flags: UnitFlags) => number
  /**
   * A function where the label depends on the preferences.
   */
  label?: string | ((formats: Formats) => string)
}

const LUX_PER_FOOTCANDLE = 10.763909999607376
/** The units' own factor. With the exact one, the chart would differ from their displays. */
const PSI_PER_BAR = 14.7
/**
 * Light '5' changes the label alone: the value is still raw / 10, as for '20'.
 */
const LIGHT_LABELS: Partial<Record<string, string>> = { 5: '%', 20: 'Footcandles' }

const tenths = (raw: number) => raw / 10
/**
 * Asks the same flag that the conversion uses, so that number and label agree.
 */
const degrees = (formats: Formats) => (getUnitFlags(formats).isCelsius ? 'C' : 'F')

const PRESENTATIONS: Partial<Record<number, Presentation>> = {
  [ParameterType.PTYPE_F2DEGF]: {
    // 613 is 61.3 F, and 5 * (61.3 - 32) / 9 gives 16.28 C after rounding.
    convert: (raw, { isCelsius }) => (isCelsius ? (5 * (raw / 10 - 32)) / 9 : raw / 10),
    label: degrees,
  },
  [ParameterType.PTYPE_F2DEGFD]: {
    // A difference has no zero point to shift, so 32 is not taken off: 90 is 9 F or 5 C.
    convert: (raw, { isCelsius }) => (isCelsius ? (5 * (raw / 10)) / 9 : raw / 10),
    label: degrees,
  },
  [ParameterType.PTYPE_F2PSI]: {
    // 1470 is 147 PSI, or 10 Bar.
    convert: (raw, { isBar }) => (isBar ? raw / 10 / PSI_PER_BAR : raw / 10),
    label: (formats) => (getUnitFlags(formats).isBar ? 'Bar' : 'PSI'),
  },
  [ParameterType.PTYPE_F2FC]: {
    convert: (raw, { isLux }) => (isLux ? raw * LUX_PER_FOOTCANDLE : raw) / 10,
    label: ({ light = '' }) => LIGHT_LABELS[light] ?? 'Lux',
  },
  [ParameterType.PTYPE_FLOAT2]: { convert: tenths },
  [ParameterType.PTYPE_FLOAT4]: { convert: tenths },
  [ParameterType.PTYPE_F2PCT]: { convert: tenths, label: '%' },
  [ParameterType.PTYPE_F2VOLT]: { convert: tenths, label: 'V' },
  [ParameterType.PTYPE_F2AMP]: { convert: tenths, label: 'Amp' },
  [ParameterType.PTYPE_F2KW]: { convert: tenths, label: 'kW' },
  [ParameterType.PTYPE_F4KW]: { convert: tenths, label: 'kW' },
  [ParameterType.PTYPE_F2KWH]: { convert: tenths, label: 'kW-h' },
  [ParameterType.PTYPE_F4KWH]: { convert: tenths, label: 'kW-h' },
  [ParameterType.PTYPE_F2HZ]: { convert: tenths, label: 'Hz' },
  [ParameterType.PTYPE_F2PPM]: { label: 'ppm' },
  [ParameterType.PTYPE_F2GPM]: { label: 'gpm' },
  [ParameterType.PTYPE_F2FPS]: { label: 'ft/s' },
  [ParameterType.PTYPE_F2PH]: { label: 'ph' },
}

/**
 * A preference that is absent or has another value leaves its flag false.
 */
export function getUnitFlags({ pressure, temperature, light }: Formats): UnitFlags {
  return { isBar: pressure === '2', isCelsius: temperature === '4', isLux: light === '25' }
}

/**
 * Only converted values are rounded. Not-a-number passes through as it is, which keeps gaps in a
 * series.
 */
export function convertHistoryValue(raw: number, ptype: number, flags: UnitFlags) {
  const convert = PRESENTATIONS[ptype]?.convert
  return convert ? roundToHundredths(convert(raw, flags)) : raw
}

export function getPtypeUnitLabel(ptype: number | string, formats: Formats) {
  const { label = '' } = PRESENTATIONS[Number(ptype)] ?? {}
  return typeof label === 'string' ? label : label(formats)
}

/**
 * The flag comes as text in either of two spellings. Digital samples skip the conversion when a
 * file is decoded.
 */
export function isDigitalPoint({ digital }: Pick<HistoryQueryPoint, 'digital'>) {
  return digital === '1' || digital === 'true'
}

/**
 * Whole numbers stay short and others get two decimals: 12 gives "12", 12.5 gives "12.50".
 * Infinite values count as empty too.
 */
export function formatStatValue(value: number | undefined) {
  if (value === undefined || !Number.isFinite(value)) return EMPTY_VALUE
  return Number.isInteger(value) ? String(value) : value.toFixed(2)
}

/**
 * For example, -0.004 rounds to negative zero.
 */
export function roundToHundredths(value: number) {
  // Adding 0 turns a negative zero into a plain one.
  return Math.round(100 * value) / 100 + 0
}
