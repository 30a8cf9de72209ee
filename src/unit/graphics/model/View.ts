import { createUuid } from '@/lib/uuid'
import { cellIdOf, readDrawing } from '../drawing/drawing'
import { decodeGraphXml, isEncodedGraphXml } from '../drawing/encoding'
import { inlineImages } from '../drawing/inlineImages'
import { parseNodeList } from './graphNode'
import { entriesOf, importFields } from './importFields'
import { type RuleRecord, Rules } from './Rules'

/** A view as it is stored or exported. A `View` is one too. */
export interface ViewRecord {
  id?: string
  name?: string
  xml?: string
  /** Where the stored form has the drawing. */
  _xml?: string
  rules?: readonly RuleRecord[] | Rules
  sortIndex?: string
  subViews?: readonly ViewRecord[]
  createdAt?: number
  updatedAt?: number
}

/** One drawing of a store, with the rules that tie data points to its cells. */
export class View {
  name: string
  id = createUuid()
  rules = new Rules()
  /** The positions from the top of the view tree down to this view, as in "1-0-2". */
  sortIndex = ''
  subViews: View[] = []
  createdAt = Date.now()
  /** Of the last rename or save. */
  updatedAt?: number
  #xml = ''

  constructor(name: string) {
    this.name = name
  }

  /** Graph-model XML, or a node list as JSON. */
  get xml() {
    return this.#xml
  }

  /** Fails for a compressed drawing that is damaged. */
  set xml(text: string) {
    const decoded = isEncoded(text) ? decodeGraphXml(text, true, true, true) : text
    // Stored as decoded, a text that is still no drawing would keep the whole storage from opening.
    this.#xml = decoded === text || isEncoded(decoded) ? text : decoded
  }

  importView(record: ViewRecord | null | undefined) {
    if (!record) return this
    importFields(this as View, record, ['name', 'id', 'createdAt', 'updatedAt', 'sortIndex'])
    const xml = record.xml || record._xml
    if (xml) this.xml = xml

    const { rules } = record
    if (rules) this.rules.importRules(rules instanceof Rules ? rules.getRules() : rules)
    const subViews = entriesOf(record.subViews).map((entry) => new View('').importView(entry))
    if (subViews.length > 0) this.subViews = subViews
    return this
  }

  exportView() {
    const { id, name, xml, createdAt, updatedAt, sortIndex, subViews } = this
    const rules = this.rules.getRules()
    return { id, name, xml, rules, createdAt, updatedAt, sortIndex, subViews }
  }

  toJSON(): ViewRecord {
    const { name, id, xml, rules, sortIndex, subViews, createdAt, updatedAt } = this
    return { name, id, _xml: xml, rules, sortIndex, subViews, createdAt, updatedAt }
  }

  /** The drawing is read only now: a login opens many views, and most are never looked at. */
  getMxCellIdsList(): string[] {
    if (parseNodeList(this.xml)) return []
    return readDrawing(this.xml).cells.flatMap((cell) => cellIdOf(cell) ?? [])
  }

  getParameterIdsByShapeId(cellId: string): string[] {
    return this.rules
      .getRules()
      .filter(({ mappings }) => mappings.getMappings().some((it) => it.shapeIdentifier === cellId))
      .map((rule) => rule.dataSource.sourceId)
  }

  async replaceUrlImagesWithBase64() {
    if (this.xml && !parseNodeList(this.xml)) this.xml = await inlineImages(this.xml)
  }
}

function isEncoded(drawing: string) {
  // Spares a node list, which may hold megabytes of picture, its parsing.
  if (drawing.startsWith('[{')) return false
  return !parseNodeList(drawing) && isEncodedGraphXml(drawing)
}
