import type { UnitRecord } from '../site/unitRecord'
import type { ItemChange } from './itemChanges'
import { type Choice, getChoices } from './itemValues'
import { type ConfigurationItem, isSameRow, toInteger } from './listItem'
import { NetworkNodeType, NetworkPointPnum, type NetworkPointRow } from './networkPoints'

// A point is up to three rows of a list: its name, its address and its type.

/** A point whose address row is known. */
export type AddressedPoint = NetworkPointRow & { addressLine: ConfigurationItem }

const ADDRESS_FIELDS = ['iotype', 'node', 'mod', 'point'] as const

type Address = Pick<ConfigurationItem, (typeof ADDRESS_FIELDS)[number]>

/** An address is written whole. `given` are those of its fields that are the user's own. */
export type PointWrite = [item: ConfigurationItem, change: ItemChange, given?: Address]

type Tried = readonly PointWrite[]

export interface PointValues {
  name: string
  /** None for a point without a choice of types. */
  type?: string
  /** A `NetworkNodeType`. */
  io: string
  calc?: string
  node: string
  mod: string
  point: string
}

const { NODE_TYPE_CALC, NODE_TYPE_CTRL, NODE_TYPE_NA, NODE_TYPE_OI, NODE_TYPE_RCO } =
  NetworkNodeType

/** A label is a message key, or a product's name. */
export function nodeTypeOptions({ legacytype }: UnitRecord): Choice[] {
  return [
    { value: NODE_TYPE_CALC, label: 't477' },
    { value: NODE_TYPE_RCO, label: 'RZ-CM' },
    { value: NODE_TYPE_CTRL, label: 't135' },
    { value: NODE_TYPE_OI, label: toInteger(legacytype) === 2 ? 'KORVEL' : 'RZLynx' },
  ]
}

/** Only analog and digital points have a full address; the others have a name and a number. */
export function isNonIoNamePnum(pnum: string | undefined): boolean {
  const { PN_ANLG_NAME, PN_DIGI_NAME } = NetworkPointPnum
  return ![PN_ANLG_NAME, PN_DIGI_NAME].includes(toInteger(pnum))
}

export function getPointChoices({ addressLine, optionsLine = {} }: AddressedPoint) {
  const calculations = (addressLine.listdata ?? []).flatMap(({ node, _: label = '' }) =>
    node ? { value: node, label } : [],
  )
  return { types: getChoices(optionsLine), calculations }
}

/** As the unit holds them, also where its choices offer no such value. */
export function getPointValues(group: AddressedPoint): PointValues {
  const { iotype = NODE_TYPE_CALC, node = '0', mod = '0', point = '0' } = group.addressLine
  const { calculations } = getPointChoices(group)
  const isCalculation =
    iotype === NODE_TYPE_CALC || calculations.some(({ value }) => value === point)
  return {
    name: group.name ?? '',
    type: group.optionsLine?.iVal,
    io: iotype,
    calc: isCalculation ? point : calculations[0]?.value,
    ...{ node, mod, point },
  }
}

/**
 * In the order in which they are to be sent. `tried` are the writes of earlier tries: the unit may
 * have taken some, so their rows are written even when the user has gone back to the old value.
 */
export function toPointWrites(group: AddressedPoint, values: PointValues, tried: Tried = []) {
  const { addressLine, optionsLine } = group
  const { type } = values
  const address = toAddress(values)
  // Not against the row itself, whose fields may differ where the user changed nothing.
  const isMoved = hasChangedFields(toAddress(getPointValues(group)), address)
  const given = isMoved ? address : getFieldsToRestore(addressLine, tried)
  const isRetyped =
    optionsLine && type !== undefined && (type !== optionsLine.iVal || wasTried(optionsLine, tried))

  const writes = toNameWrites(group, values.name, tried)
  if (isRetyped || given) writes.push(toAddressWrite(addressLine, given))
  if (isRetyped) writes.push([optionsLine, { ival: type }])
  return writes
}

export function toNamedValueWrites(
  group: AddressedPoint,
  name: string,
  value: string,
  tried: Tried = [],
) {
  const { addressLine } = group
  const writes = toNameWrites(group, name, tried)
  const isFullAddress = (addressLine.s_a ?? '0') === '0'
  const rest = isFullAddress ? {} : { iotype: NODE_TYPE_NA, mod: '0', point: '0' }
  const isMoved = value !== (addressLine.value ?? '')
  const given = isMoved ? { ...rest, node: value } : getFieldsToRestore(addressLine, tried)
  if (given) writes.push(toAddressWrite(addressLine, given))
  return writes
}

/** Whether the unit's own address goes along, which others may have changed since the list was read. */
export function sendsHeldAddress([, , given]: PointWrite): boolean {
  return given !== undefined && ADDRESS_FIELDS.some((field) => !(field in given))
}

/** The same write on `row`, its address row as the unit holds it now; none where that is not whole. */
export function withAddressOf(row: ConfigurationItem, [item, , given]: PointWrite) {
  const isWhole = ADDRESS_FIELDS.every((field) => item[field] === undefined || row[field])
  return isWhole ? toAddressWrite(row, given) : undefined
}

function toAddressWrite(row: ConfigurationItem, given: Address = {}): PointWrite {
  return [{ ...row, ...given }, { ival: '0' }, given]
}

/** What earlier tries have changed in the address, as it was: the user has gone back to that. */
function getFieldsToRestore(row: ConfigurationItem, tried: Tried): Address | undefined {
  const changed = tried.flatMap(([item, , given]) => (isSameRow(item, row) && given) || [])
  const fields = ADDRESS_FIELDS.filter((field) => changed.some((given) => field in given))
  return fields.length > 0
    ? Object.fromEntries(fields.map((field) => [field, row[field]]))
    : undefined
}

function toNameWrites(group: AddressedPoint, typed: string, tried: Tried): PointWrite[] {
  const { addressLine: _, optionsLine: __, ...nameLine } = group
  const isUnchanged = [typed, typed.trim()].includes(nameLine.name ?? '')
  return isUnchanged && !wasTried(nameLine, tried) ? [] : [[nameLine, { ival: typed.trim() }]]
}

function wasTried(row: ConfigurationItem, tried: Tried) {
  return tried.some(([item]) => isSameRow(item, row))
}

function toAddress({ io, node, mod, point, calc }: PointValues) {
  const isCalculation = io === NODE_TYPE_CALC
  return {
    iotype: io,
    node: isCalculation ? '0' : node,
    mod: modForNodeType(mod, io, point),
    point: isCalculation ? calc : point,
  }
}

function modForNodeType(mod: string, nodeType: string, point: string): string {
  if (nodeType === NODE_TYPE_CALC) return '0'
  return nodeType === NODE_TYPE_CTRL || nodeType === NODE_TYPE_OI ? point : mod
}

function hasChangedFields<Fields extends object>(before: Fields, changes: Partial<Fields>) {
  return Object.entries(changes).some(([name, value]) => before[name as keyof Fields] !== value)
}
