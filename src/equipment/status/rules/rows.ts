import { findStatusParameter } from './lookups'
import type { ParameterSet } from './parameterSets'
import type { StatusParameter } from './statusRecord'

/** A label and its value. */
export interface Row {
  /** A message key; wins over `label`. */
  textId?: string
  /** For the placeholders of that message. */
  textValues?: Record<string, string>
  label?: string
  value?: string
}

/** A row for every entry, under our label, also where the device has no such parameter. */
export function toEntryRows(entries: ParameterSet, parameters: readonly StatusParameter[]): Row[] {
  return entries.map((entry) => ({
    textId: entry.label,
    value: findStatusParameter(parameters, entry)?.value,
  }))
}

/** A row under the unit's label, unless that is one of our message keys. */
export function toParameterRow({ name = '', value }: StatusParameter): Row {
  return /^t\d+$/.test(name) ? { textId: name, value } : { label: name, value }
}

export function toSetpointRows(setpoint: string | undefined, status: string | undefined): Row[] {
  return [
    { textId: 't161', value: setpoint },
    { textId: 't42', value: status },
  ]
}
