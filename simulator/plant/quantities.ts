import { displayOf } from '../display'
import type { Unit } from '../state'

interface Scale {
  symbol: string
  /** The `units` code, where the quantity has one. */
  code?: number
  convert?: (value: number) => number
  decimals?: number
}

interface QuantityRule {
  metric: Scale
  /** Also what the history stores, in tenths, whatever the display is set to. */
  imperial?: Scale
  /** The presentation type of a logged value. */
  ptype: number
}

const RULES = {
  temperature: {
    metric: { symbol: '°C', code: 4 },
    imperial: { symbol: '°F', code: 3, convert: (celsius) => celsius * 1.8 + 32 },
    ptype: 18,
  },
  difference: {
    metric: { symbol: 'K' },
    imperial: { symbol: '°F', convert: (kelvin) => kelvin * 1.8 },
    ptype: 19,
  },
  pressure: {
    metric: { symbol: 'bar', code: 2 },
    imperial: { symbol: 'psi', code: 1, convert: (bar) => bar * 14.7 },
    ptype: 17,
  },
  percent: { metric: { symbol: '%', code: 5, decimals: 0 }, ptype: 16 },
  power: { metric: { symbol: 'kW' }, ptype: 23 },
  energy: { metric: { symbol: 'kWh', decimals: 0 }, ptype: 32 },
  voltage: { metric: { symbol: 'V' }, ptype: 21 },
  current: { metric: { symbol: 'A' }, ptype: 22 },
  frequency: { metric: { symbol: 'Hz' }, ptype: 25 },
  concentration: { metric: { symbol: 'ppm', decimals: 0 }, ptype: 15 },
  factor: { metric: { symbol: '', decimals: 2 }, ptype: 15 },
  onOff: { metric: { symbol: '', decimals: 0 }, ptype: 0 },
} satisfies Record<string, QuantityRule>

export type Quantity = keyof typeof RULES

/** A metric value as the unit's display shows it: "3.4 °C", "On". */
export function formatValue(unit: Unit, quantity: Quantity, value: number) {
  if (quantity === 'onOff' && !Number.isNaN(value)) return value ? 'On' : 'Off'
  return `${displayNumber(unit, quantity, value)} ${scaleOf(unit, quantity).symbol}`.trim()
}

export function displayNumber(unit: Unit, quantity: Quantity, value: number) {
  const { convert, decimals = 1 } = scaleOf(unit, quantity)
  // Through a number again, so that -0.04 does not show as "-0.0".
  return Number((convert?.(value) ?? value).toFixed(decimals)).toFixed(decimals)
}

export function scaleOf(unit: Unit, quantity: Quantity): Scale {
  const { metric, imperial = metric }: QuantityRule = RULES[quantity]
  const { pressureunits, tempunits } = displayOf(unit)
  return (quantity === 'pressure' ? pressureunits === '2' : tempunits === '4') ? metric : imperial
}

export function presentationType(quantity: Quantity) {
  return RULES[quantity].ptype
}

/** A stored value in metric or in imperial units again, to two decimals. */
export function restoredValue(quantity: Quantity, stored: number, imperial: boolean) {
  if (quantity === 'onOff') return stored
  const rule: QuantityRule = RULES[quantity]
  const convert = imperial ? undefined : rule.imperial?.convert
  const value = convert ? (stored / 10 - convert(0)) / (convert(1) - convert(0)) : stored / 10
  return Math.round(value * 100) / 100
}

export function storedValue(quantity: Quantity, value: number) {
  const { imperial }: QuantityRule = RULES[quantity]
  return quantity === 'onOff' ? value : Math.round((imperial?.convert?.(value) ?? value) * 10)
}
