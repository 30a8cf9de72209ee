// The view storage: one zip with an entry for each top-level view.
import { createHash } from 'node:crypto'
import { zipSync } from 'fflate'
import { element, type Fields, writeXml } from '../wire/xml'
import type { Label } from './labels'
import { type Plan, pngOf, svgOf } from './pictures'

export interface ViewWish {
  name: string
  plan: Plan
  labels: Label[]
  /** As the node graph saves it, or as the diagram canvas does. */
  form: 'node list' | 'graph model'
  /** The plan as an SVG, so many times its size. Without it, as a PNG. */
  svgScale?: number
  subViews?: ViewWish[]
}

/** What every stored label showed when its view was saved. No live value is ever this. */
export const STORED_VALUE = '88.8 °C'

const BACKGROUND_STYLE = 'shape=image;selectable=0;connectable=0;editable=0;movable=0;image='
const LABEL_STYLE = 'rounded=1;whiteSpace=wrap;html=1;opacity=70;strokeColor=none'
const SAVED_AT = new Date(2024, 2, 4, 9, 30)

/** Of the unit's file and of the blob. */
export function storageNameOf(macAddr: string) {
  return createHash('sha256').update(macAddr).digest('hex')
}

/** The id of the view, rule or cell of that name, in the form of a UUID. */
export function storedIdOf(name: string) {
  return storageNameOf(name).replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-4$3-8$4-$5')
}

export function storageFile(views: ViewWish[]) {
  const entries = views.map((view, place) => [
    `${storedIdOf(view.name)}/view.json`,
    Buffer.from(JSON.stringify(storedView(view, String(place)))),
  ])
  return Buffer.from(zipSync(Object.fromEntries(entries), { level: 0, mtime: SAVED_AT }))
}

function storedView(view: ViewWish, sortIndex: string): object {
  const cells = view.labels.map((label) => cellOf(view, label))
  const draw = view.form === 'node list' ? nodeList : graphModel
  return {
    name: view.name,
    id: storedIdOf(view.name),
    _xml: draw(backgroundOf(view), cells),
    rules: cells.map(ruleOf),
    sortIndex,
    subViews: (view.subViews ?? []).map((sub, place) => storedView(sub, `${sortIndex}-${place}`)),
    createdAt: SAVED_AT.getTime(),
  }
}

type Background = ReturnType<typeof backgroundOf>
type Cell = ReturnType<typeof cellOf>

function backgroundOf({ name, plan, svgScale }: ViewWish) {
  const picture = svgScale
    ? `svg+xml,${Buffer.from(svgOf(plan, svgScale)).toString('base64')}`
    : `png,${pngOf(plan).toString('base64')}`
  const scale = svgScale ?? 1
  return {
    id: storedIdOf(`${name} background`),
    style: `${BACKGROUND_STYLE}data:image/${picture}`,
    box: { x: 0, y: 0, width: plan.width * scale, height: plan.height * scale },
  }
}

function cellOf({ name, form, svgScale = 1 }: ViewWish, label: Label) {
  // The node graph stores the size of a label's text; the diagram canvas has roomy boxes.
  const tight = label.showsName ? [label.deviceName.length * 5.5 + 8, 32] : [50, 18]
  const roomy = label.showsName ? [126, 44] : [76, 28]
  const [width = 0, height = 0] = form === 'node list' ? tight.map(Math.round) : roomy
  const [x, y] = [label.x * svgScale - width / 2, label.y * svgScale - height / 2]
  return {
    id: storedIdOf(`${name} ${label.id}`),
    label,
    text: label.showsName ? `${label.deviceName}\n${STORED_VALUE}` : STORED_VALUE,
    styles: {
      backgroundColor: '#ffffff',
      color: '#102a43',
      fontSize: label.showsName ? '12' : '14',
    },
    box: { x: Math.round(x), y: Math.round(y), width, height },
  }
}

function ruleOf({ id, label, styles }: Cell, place: number) {
  const mapping = { id: storedIdOf(`${id} mapping`), shapeBy: 'id', hidden: false }
  return {
    id: storedIdOf(`${id} rule`),
    name: label.name,
    hidden: false,
    ruleData: { order: place + 1, description: '' },
    conditions: { gradientColors: false, invertColors: false, conditions: [] },
    mappings: { shapeBy: 'id', mappings: [{ ...mapping, shapeIdentifier: id }] },
    dataSource: {
      sourceId: label.id,
      deviceName: '',
      decimal: 1,
      parameterName: '',
      units: '',
      address: '',
      paramIndex: label.parmIndex,
    },
    display: { assetName: label.showsName, parameterName: false, unit: true, address: false },
    styles,
  }
}

function nodeList(background: Background, cells: Cell[]) {
  const node = ({ id, box }: Cell | Background, zIndex: number, data: object) => {
    const { width, height, ...position } = box
    const size = { width: String(width), height: String(height) }
    return {
      id,
      type: 'custom',
      position,
      width,
      height,
      zIndex,
      draggable: zIndex > 0,
      selectable: true,
      connectable: false,
      data: {
        ...data,
        ...size,
        isBackgroundImage: !zIndex,
        isNewlyAdded: false,
        configurable: true,
      },
    }
  }
  const look = { backgroundColor: '#fff', color: '#000', fontSize: '12' }
  const labels = cells.map((cell) => {
    const { addr, deviceName, host, name, address } = cell.label
    const point = {
      address: addr,
      assetName: deviceName,
      host: `${host}`,
      nodetype: `${address[0]}`,
    }
    const state = { alarm: null, defrost: 0, value: STORED_VALUE.split(' ')[0], label: cell.text }
    return node(cell, 1001, { ...cell.styles, ...point, name, ...state })
  })
  const picture = node(background, 0, { ...look, label: '', base64Image: background.style })
  return JSON.stringify([picture, ...labels])
}

function graphModel(background: Background, cells: Cell[]) {
  const shape = ({ id, box }: Cell | Background, fields: Fields) =>
    element('mxCell', { id, vertex: 1, ...fields }, [
      element('mxGeometry', { ...box, as: 'geometry' }),
    ])
  const root = element('root', {}, [
    element('mxCell', { id: 0 }),
    element('mxCell', { id: 1, parent: 0 }),
    element('mxCell', { id: 3, parent: 0 }),
    shape(background, { parent: 1, style: background.style }),
    ...cells.map((cell) => shape(cell, { parent: 3, style: LABEL_STYLE, value: cell.text })),
  ])
  // A bare line break in an attribute would be read as a blank.
  return writeXml(element('mxGraphModel', {}, [root])).replaceAll('\n', '&#xa;')
}
