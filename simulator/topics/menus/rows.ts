// What menus are written in, the built-in ones and those of a site's `menus` alike.
import type { ComboCode } from '@/unit/devices/enumerations'
import type { Fields, XmlElement } from '../../wire/xml'

/** The tabs of one table, by index. */
export type MenuRecord = Record<number, TabRecord>

export interface TabRecord {
  label: string
  /** The table that the entry opens, in place of a list. */
  opens?: number | string
  rows?: Row[]
  /** Whose list it is; each of these devices keeps values of its own. */
  combo?: `${ComboCode}`
  /** Each group keeps values of its own. */
  groups?: string[]
  /** A write names no sub-group, so these only sort the rows. */
  subgroups?: string[]
  /** The tables whose tabs are its sub-tabs: one for the first device, one for the second ... */
  subTabs?: number[]
  readOnly?: boolean
  /** Replaces the masks of its rows. */
  authtype?: number
  configuretype?: number
}

export type PointAddress = Record<'iotype' | 'node' | 'mod' | 'point', number>
export type RowValue = string | number | PointAddress

export type RowKind =
  | 'label'
  | 'text'
  | 'integer'
  | 'float'
  | 'select'
  | 'toggle'
  | 'time'
  | 'duration'
  | 'dateTime'
  | 'checkList'
  | 'permissions'
  | 'address'
  | 'nodeNumber'
  | 'action'
  | 'subView'
  | 'file'

export interface Row<Value = RowValue> {
  kind: RowKind
  name: string
  /** Until another is written. */
  value: Value
  /** Default: the kind's value type, and the name as key. */
  token?: string
  /** Default: by the row's place. Rows that come and go need `pnum` and `bnum` of their own. */
  pnum?: number
  bnum?: number
  ef?: number
  ind?: number
  /** Default: `Access.CONFIGURE`. */
  authtype?: number
  /** Default: the first page, every group and every sub-group. */
  page?: number | 'every'
  group?: number
  subgroup?: number

  min?: number
  max?: number
  decimals?: number
  units?: string
  /** The most characters of a text. */
  length?: number
  is24Hour?: boolean
  /** The texts of value 0, 1, 2 ..., of bit 0, 1, 2 ..., or of calculation 1, 2, 3 ... */
  options?: string[]
  /** How a select tells its options, if not as its own `listdata` with `datavalue`. */
  optionsBy?: 'iti' | 'listgroup' | 'devicetype'
  /** The names of bit 0, 1, 2 ..., under headings. */
  rights?: Record<string, string[]>
  /** Laid over the row on the wire; `undefined` takes an attribute away. */
  fields?: Fields

  /** Rows of several lists that show one setting name it alike. */
  setting?: string
  /** The value lives elsewhere, or the row does something. */
  onWrite?(value: Value): void
  /** What the reply to a write holds beside the value. */
  answer?: XmlElement[]
}

export type More<Value> = Partial<Row<Value>>

/** Masks of rows. The store manager has only the second; the third makes a client ask first. */
export const Access = { CONFIGURE: 64, OPERATE: 256, CONFIRM: 2 ** 31 }

export const label = (name: string, value = '', more?: More<string>) =>
  row('label', name, value, more)

export const text = (name: string, value = '', more?: More<string>) =>
  row('text', name, value, more)

export const integer = (name: string, value: number, more?: More<number>) =>
  row('integer', name, value, { min: 0, max: 100, ...more })

export const float = (name: string, value: number, more?: More<number>) =>
  row('float', name, value, { min: -50, max: 50, decimals: 1, ...more })

export const select = (name: string, options: string[], more?: More<number>) =>
  row('select', name, 0, { options, ...more })

export const toggle = (name: string, isOn = false, more?: More<number>) =>
  row('toggle', name, Number(isOn), { ef: 100010, ...more })

/** Hours times 100 plus minutes: 2130. */
export const time = (name: string, value: number, more?: More<number>) =>
  row('time', name, value, { min: 0, max: 2359, ...more })

/** Hours times 100 plus minutes; signed where `min` is below 0. */
export const duration = (name: string, value: number, more?: More<number>) =>
  row('duration', name, value, { min: 0, max: 2359, is24Hour: true, ...more })

/** Seconds since 1970 on the unit's wall clock. */
export const dateTime = (name: string, value: number, more?: More<number>) =>
  row('dateTime', name, value, { min: 0, max: 2 ** 32, ...more })

export const checkList = (name: string, options: string[], more?: More<number>) =>
  row('checkList', name, 0, { options, ...more })

export const permissions = (name: string, rights: Row['rights'], more?: More<number>) =>
  row('permissions', name, 0, { rights, ...more })

export const address = (name: string, value: PointAddress, more?: More<PointAddress>) =>
  row('address', name, value, { token: '8|{Bd_Pt}', ...more })

export const nodeNumber = (name: string, value: number, more?: More<number>) =>
  row('nodeNumber', name, value, { min: 0, max: 999, ...more })

export const action = (name: string, more?: More<string>) =>
  row('action', name, '', { ef: 100020, ...more })

/** The lists of the opened table keep their values by this row's `bnum`. */
export const subView = (name: string, value: string, opens: number, more?: More<string>) =>
  row('subView', name, value, { ...more, fields: { lta: opens, ltn: name, ...more?.fields } })

/** Goes from its list once it is removed. */
export const file = (name: string, details: string, more?: More<string>) =>
  row('file', name, details, { ef: 100080, ...more })

/** Deals rows out to pages; rows in a list of their own count as one, and stay together. */
export function paged(entries: (Row | Row[])[], onAPage: number): Row[] {
  return entries.flatMap((entry, place) =>
    [entry].flat().map((each) => ({ ...each, page: Math.floor(place / onAPage) })),
  )
}

/** Lays the same over several rows. */
export function all(more: Omit<More<never>, 'value' | 'onWrite'>, rows: Row[]): Row[] {
  return rows.map((each) => ({ ...more, ...each }))
}

function row<Value>(kind: RowKind, name: string, value: Value, more?: More<Value>): Row<Value> {
  return { kind, name, value, ...more }
}
