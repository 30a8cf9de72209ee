/*
 * Finds parameters in a status record and prepares their values for display. Searches take the
 * first match in the list, and a parameter that is not found gives undefined or a fallback, not an
 * error.
 */
import { isOneOfWords } from '@/lib/text'
import type { EquipmentStatusParameter, ParameterSet } from './parameterSets'
import type { StatusParameter } from './statusRecord'

interface HasParameters {
  parameters?: readonly StatusParameter[]
}

export function findStatusParameter(
  parameters: readonly StatusParameter[],
  entry: EquipmentStatusParameter | undefined,
  isTagOnly = false,
): StatusParameter | undefined {
  if (!entry) return undefined
  // Both parts are required, or an entry without them could match a parameter that lacks them too.
  const isByCode = !isTagOnly && entry.vid !== undefined && entry.name !== undefined
  return parameters.find(
    ({ tag, vid, name }) =>
      tag === entry.tagName || (isByCode && vid === entry.vid && name === entry.name),
  )
}

/** By tag, in the order of the entries. */
export function findStatusParameters(
  entries: ParameterSet,
  parameters: readonly StatusParameter[],
): StatusParameter[] {
  // An entry without a match becomes an empty array, which flatMap drops, so the result can be
  // shorter than the entries.
  return entries.flatMap((entry) => findStatusParameter(parameters, entry, true) ?? [])
}

export function findTagParameter(tag: string, record: HasParameters): StatusParameter | undefined {
  const found = record.parameters?.find((parameter) => parameter.tag === tag)
  // The copy keeps the record itself unchanged.
  return found && { ...found, value: found.value?.replace('NaN', '0.0') }
}

/** A unit has its own language for the word, which need not be the user's. */
export function isSwitchedOn(
  parameter: StatusParameter | undefined,
  translate: (key: string) => string,
): boolean {
  const { parval, value } = parameter ?? {}
  return parval === '1' || isOneOfWords(value, ['1', 'On', translate('t64')])
}

export function readSchematicValue(
  tag: string,
  { parameters = [] }: HasParameters,
  fallback?: string,
): string | undefined {
  // Names count only when no parameter in the whole list has the tag.
  const found =
    parameters.find((parameter) => parameter.tag === tag) ??
    parameters.find(({ name = '' }) => NAMES_BY_TAG[tag]?.includes(name))
  // An empty value also yields the fallback, but 'NaN' is not empty and becomes '-' even when a
  // fallback is given.
  return (found?.value || fallback)?.replace('NaN', '-')
}

export function prependControlValue(
  status: string | undefined,
  rows: readonly StatusParameter[],
): readonly StatusParameter[] {
  // An empty status adds no row, and the same array comes back.
  return status ? [{ name: 't3882', value: status }, ...rows] : rows
}

/** Some pack controllers give these values without their tags. */
const NAMES_BY_TAG: Record<string, string[]> = {
  ss: ['Ss Suction Gas', 'SsA suction gas'],
  sd: ['Sd Discharge Gas', 'SdA discharge gas'],
  running_cap: ['Cond running cap.'],
}
