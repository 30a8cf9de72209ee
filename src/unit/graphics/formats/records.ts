import { LOCAL_RECORD_SIZE } from '../constants'
import { viewOf } from './bytes'
import { GENERIC_NODE_TYPE, type ProjectDataPoint } from './projectDataPoint'

// How each kind of graphic file lays out the record of one label. Numbers are big-endian.

type StoredField = Exclude<keyof ProjectDataPoint, 'name' | 'paramId'>

interface Coding {
  read: (view: DataView, at: number) => number | string
  write: (view: DataView, at: number, value: number | string | undefined) => void
}

type Fields = Partial<Record<StoredField, readonly [offset: number, coding: Coding]>>

export interface RecordLayout {
  size: number
  fields: Fields
  /** What the fields alone do not tell. */
  complete: (point: ProjectDataPoint, record: Uint8Array) => Partial<ProjectDataPoint>
}

const BYTE: Coding = {
  read: (view, at) => view.getUint8(at),
  write: (view, at, value) => view.setUint8(at, Number(value)),
}

/** A label that hangs over the picture's edge would otherwise come back 65,000 pixels away. */
const UNSIGNED: Coding = {
  read: (view, at) => view.getUint16(at),
  write: (view, at, value) => view.setUint16(at, Math.max(Number(value), 0)),
}

const SIGNED: Coding = {
  read: (view, at) => view.getInt16(at),
  write(view, at, value) {
    const number = Number(value)
    view.setInt16(at, number < 0 ? Math.round(number) : number)
  },
}

const COLOUR: Coding = {
  read(view, at) {
    const rgb = (view.getUint8(at) << 16) | view.getUint16(at + 1)
    return `#${rgb.toString(16).padStart(6, '0')}`
  },
  write(view, at, value = '') {
    const rgb = Number.parseInt(String(value).slice(1, 7), 16)
    view.setUint8(at, rgb >> 16)
    view.setUint16(at + 1, rgb)
  },
}

/** The 14 bytes that all kinds share. */
function sharedFields(start: number, position: Coding): Fields {
  return {
    iPointName: [start, BYTE],
    iUnits: [start + 1, BYTE],
    iParameterName: [start + 2, BYTE],
    iSize: [start + 3, BYTE],
    nodetype: [start + 4, BYTE],
    node: [start + 5, BYTE],
    mod: [start + 6, BYTE],
    point: [start + 7, BYTE],
    parmIndex: [start + 8, UNSIGNED],
    x: [start + 10, position],
    y: [start + 12, position],
  }
}

const LOOK_FIELDS: Fields = {
  iAddress: [16, BYTE],
  iColor: [17, COLOUR],
  iBackgroundColor: [20, COLOUR],
}

/** Older tools wrote neither address flag nor colours, and no font size that can be used. */
const LOOK_OF_OLD_RECORDS = { iSize: '12', iColor: '#000000', iBackgroundColor: '#ffffff' } as const

function genericMark({ nodetype }: ProjectDataPoint, otherwise = 0) {
  return { generic_node: nodetype === GENERIC_NODE_TYPE ? 2 : otherwise }
}

export const FLP_RECORD: RecordLayout = {
  size: 48,
  fields: { host: [0, BYTE], ...sharedFields(1, SIGNED), generic_node: [15, BYTE], ...LOOK_FIELDS },
  complete: (point, record) => ({
    ...genericMark(point),
    ...(record.subarray(16, 23).every((byte) => byte === 0) && LOOK_OF_OLD_RECORDS),
  }),
}

/** Of the files with "_flp" in their name, which are only read. */
export const OLD_FLP_RECORD: RecordLayout = {
  size: 55,
  fields: { ...sharedFields(0, SIGNED), host: [14, UNSIGNED], ...LOOK_FIELDS },
  complete: (point, record) => genericMark(point, record[14]),
}

export const VZ2_RECORD: RecordLayout = {
  size: 46,
  fields: sharedFields(0, UNSIGNED),
  complete: (point, record) => genericMark(point, record[14]),
}

export const VIZ_RECORD: RecordLayout = {
  size: LOCAL_RECORD_SIZE,
  fields: sharedFields(0, UNSIGNED),
  complete: ({ node }) => ({ generic_node: node }),
}

/** `host` is for the layouts that store none. Fails when the bytes hold fewer records. */
export function readRecords(
  bytes: Uint8Array,
  count: number,
  { size, fields, complete }: RecordLayout,
  host = 0,
): ProjectDataPoint[] {
  if (bytes.length < count * size) throw new Error('The file ends before its last record')
  const view = viewOf(bytes)
  return Array.from({ length: count }, (_, index) => {
    const start = index * size
    const stored = Object.entries(fields).map(([name, [offset, { read }]]) => [
      name,
      read(view, start + offset),
    ])
    const point: ProjectDataPoint = { name: '', host, ...Object.fromEntries(stored) }
    return { ...point, ...complete(point, bytes.subarray(start, start + size)) }
  })
}

export function writeRecords(points: readonly ProjectDataPoint[], { size, fields }: RecordLayout) {
  const bytes = new Uint8Array(points.length * size)
  const view = viewOf(bytes)
  for (const [index, point] of points.entries()) {
    for (const [name, [offset, { write }]] of Object.entries(fields)) {
      write(view, index * size + offset, point[name as StoredField])
    }
  }
  return bytes
}
