import { toArray } from '@/lib/lists'
import type { XmlRecord, XmlValue } from '../wire/parseXml'
import { textOf } from '../wire/reply'

/** One row of a configuration list. From its codes alone follows how it is shown and edited. */
export interface ConfigurationItem {
  /** The row's number on its page. It starts again on each page. */
  li?: string
  /** Leading blanks count. A "*" marks a row that has a note. */
  name?: string
  /** The value as it is shown, with its unit of measure. */
  value?: string
  /** A `ConfigurationValueType`, "|" and a key, such as "4|{Home_Screen}". */
  token?: string
  /** "0" text, "256" time or duration, else possibly a `FloatValueType`. */
  type?: string
  /** The level of indentation, "0" at the top. */
  ind?: string

  /** The function that the unit runs when the row is written; "0" for none. */
  ef?: string
  /** "1" or more when a value can be entered. */
  eda?: string
  /** Who may write. Bit 31 asks for a confirmation. */
  authtype?: string
  /** With `bnum`, names the parameter behind the row. */
  pnum?: string
  bnum?: string
  /** "100" on a row of permissions. */
  s_t?: string
  /** On an address: "0" for a full point address, else a plain node number. */
  s_a?: string
  /** "1" when the row has a note. */
  old?: string
  /** "1" for times in 24-hour form. */
  tf?: string

  iVal?: string
  fVal?: string
  /** The chosen option of a row that has no `iVal`. */
  iti?: string
  /** Not "0" on a switch. */
  toggle?: string
  /** "0" while the switch is off. */
  toggleVal?: string
  /** Whole numbers; those of a float are scaled as its `type` says. */
  min?: string
  max?: string
  /** The room for a text, its terminator included. */
  size?: string

  /** The kind of device whose list gives the options. */
  devicetype?: string
  listdata?: ListOption[]

  /** The table that the row opens, and what a read of that table sends back. */
  lta?: string
  ltn?: string
  group?: string
  subgroup?: string
  combo?: string
  cpi?: string

  /** The point behind the row. */
  node?: string
  mod?: string
  point?: string
  iotype?: string
  nodetype?: string

  /** "1" on a line of a scan's settings when there are no gateways to choose. */
  skipqd300?: string

  /** Only sent back. */
  width?: string
  over?: string
  dom?: string
  units?: string

  /** Added by the reader: what the list was read with. */
  arg1?: string
  arg2?: string
  arg3?: string
  /** Added by the reader: 0 while the row's device is offline. */
  online?: number
}

/** An option of a select, an entry of a check list, or a group of permissions. */
export interface ListOption {
  /** The label. */
  _?: string
  datavalue?: string
  /** The value when `datavalue` is empty; in a check list, the number of the bit. */
  iti?: string
  /** On a calculation: its number. */
  node?: string
  /** On a group of permissions: its heading and its rights. */
  listname?: string
  subitem?: { _?: string; index?: string }[]
}

/** An `l` element with plain texts for fields, whatever attributes or repeats the unit sent. */
export function toConfigurationItem(element: XmlValue): ConfigurationItem {
  const { listdata, online: _, ...fields } = recordOf(element)
  const options = toListOptions(listdata)
  return { ...textsOf(fields), ...(options.length > 0 && { listdata: options }) }
}

/** For `listdata` elements, and for the `ld` elements of a list of devices. */
export function toListOptions(elements: XmlRecord[string]): ListOption[] {
  return toArray(elements).map((element) => {
    const { subitem, ...fields } = recordOf(element)
    const rights = toArray(subitem).map((right) => textsOf(recordOf(right)))
    return { ...textsOf(fields), ...(rights.length > 0 && { subitem: rights }) }
  })
}

/** Whether both stand for one row of one page, whatever their values. */
export function isSameRow(a: ConfigurationItem, b: ConfigurationItem): boolean {
  return a.li === b.li && a.pnum === b.pnum && a.bnum === b.bnum
}

/** A code of a row as a number; NaN, which equals nothing, when it is absent or no number. */
export function toInteger(code: string | undefined): number {
  return Number.parseInt(code ?? '', 10)
}

function recordOf(element: XmlValue): XmlRecord {
  return typeof element === 'string' ? { _: element } : element
}

function textsOf(record: XmlRecord): Record<string, string> {
  return Object.fromEntries(
    Object.entries(record).map(([name, field]) => [name, textOf(field) ?? '']),
  )
}
