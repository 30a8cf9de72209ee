// The units' own graphic files: a picture, a marker, a count, and a record for each label.
import { element, writeXml } from '../wire/xml'
import type { Label } from './labels'
import { type Plan, pixelsOf, pngOf, uint32 } from './pictures'

const VIEW_MARKER = Buffer.from('deaddead', 'hex')
const LOCAL_MARKER = Buffer.from('deadbeef', 'hex')
const LABEL = { width: 90, height: 40 }
const FONT_SIZE = 12
const LOCAL_SIZE_CODE = 1
/** No address; dark blue on white. */
const LOOK = [0, 0x10, 0x2a, 0x43, 0xff, 0xff, 0xff]

export function flpFile(plan: Plan, labels: Label[]) {
  return container(plan, VIEW_MARKER, labels, 48, (label) => [
    label.host,
    ...commonBytes(label, label.isOld ? 0 : FONT_SIZE),
    0,
    ...(label.isOld ? [] : LOOK),
  ])
}

/** The kind whose name holds "_flp". */
export function wideFlpFile(plan: Plan, labels: Label[]) {
  return container(plan, VIEW_MARKER, labels, 55, (label) => [
    ...commonBytes(label, FONT_SIZE),
    ...twoBytes(label.host),
    ...LOOK,
  ])
}

export function vz2File(plan: Plan, labels: Label[]) {
  return container(plan, LOCAL_MARKER, labels, 46, (label) => commonBytes(label, LOCAL_SIZE_CODE))
}

export function vizFile(plan: Plan, labels: Label[]) {
  const { palette, pixels } = pixelsOf(plan)
  const records = labels.flatMap((label) => commonBytes(label, LOCAL_SIZE_CODE))
  const tail = Buffer.from([labels.length, ...records, 0, 0])
  return Buffer.concat([palette, pixels, LOCAL_MARKER, tail])
}

export function projectFile(names: string[]) {
  const files = names.map((name) => element('flpfile', { name }))
  return writeXml(element('project', {}, [element('flpfiles', {}, files)]))
}

function container(
  plan: Plan,
  marker: Buffer,
  labels: Label[],
  recordSize: number,
  recordOf: (label: Label) => number[],
) {
  const png = pngOf(plan)
  return Buffer.concat([
    padded([...uint32(png.length), 1], 21),
    png,
    marker,
    Buffer.from(twoBytes(labels.length)),
    ...labels.map((label) => padded(recordOf(label), recordSize)),
  ])
}

/** The fourteen bytes that every kind of record has. */
function commonBytes({ showsName, address, parmIndex, x, y }: Label, size: number) {
  const [showsUnits, showsParameter] = [1, 0]
  const words = [parmIndex, x - LABEL.width / 2, y - LABEL.height / 2].flatMap(twoBytes)
  return [Number(showsName), showsUnits, showsParameter, size, ...address, ...words]
}

function twoBytes(value: number) {
  return [(value >> 8) & 0xff, value & 0xff]
}

function padded(bytes: number[], size: number) {
  return Buffer.concat([Buffer.from(bytes)], size)
}
