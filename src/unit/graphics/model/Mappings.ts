/*
 * Links cells of a drawing to the actions a rule performs on them, and reads such links from
 * records. Mappings owns the list and passes its shapeBy to each Mapping it creates. Changes made
 * through the list call notify, whereas an import and the setters of a single Mapping do not.
 */
import { createUuid } from '@/lib/uuid'
import { Condition, type ConditionRecord, type RuleValue } from './Conditions'
import { entriesOf, importFields } from './importFields'
import { Subscribable } from './Subscribable'

export type CellAction =
  'change_text' | 'shape_hide' | 'change_color' | 'shape_blink' | 'link_action'

/**
 * Leaves out state, which has to be built into a Condition and is not simply copied.
 */
const PLAIN_FIELDS = ['id', 'hidden', 'shapeBy', 'shapeIdentifier', 'action', 'value'] as const

interface MappingRecord extends Partial<Pick<Mapping, (typeof PLAIN_FIELDS)[number]>> {
  state?: ConditionRecord
}

export interface MappingsRecord {
  shapeBy?: string
  mappings?: readonly MappingRecord[]
}

/** One action on one cell of the drawing. */
export class Mapping {
  /**
   * Replaced when an imported record brings its own id.
   */
  id = createUuid()
  /** Only "id" acts: `shapeIdentifier` is then the cell's id. */
  shapeBy: string
  hidden = false
  shapeIdentifier?: string
  action?: CellAction
  /** Its id names the rule's condition that triggers the action. */
  state?: Condition
  /** The action's argument; without one, the live value is. */
  value?: RuleValue

  constructor(shapeBy = 'id') {
    this.shapeBy = shapeBy
  }

  import(record: MappingRecord) {
    importFields(this as Mapping, record, PLAIN_FIELDS)
    if (record.state) this.state = new Condition().import(record.state)
    return this
  }

  isHidden() {
    return this.hidden
  }

  setHidden(hidden: boolean) {
    this.hidden = hidden
    return this
  }

  setShapeIdentifier(cellId: string) {
    this.shapeIdentifier = cellId
    return this
  }

  setAction(option: { value: CellAction }) {
    this.action = option.value
    return this
  }

  setState(condition: Condition) {
    this.state = condition
    return this
  }

  setValue(value: RuleValue) {
    this.value = value
    return this
  }
}

export class Mappings extends Subscribable {
  shapeBy = 'id'
  mappings: Mapping[] = []

  addMapping() {
    const mapping = new Mapping(this.shapeBy)
    this.mappings.push(mapping)
    this.notify()
    return mapping
  }

  importMappings(record: MappingsRecord) {
    // Must come before the loop, because each new mapping starts with this value. An entry with
    // only a shapeIdentifier thus takes the list's shapeBy.
    if (record.shapeBy) this.shapeBy = record.shapeBy
    for (const entry of entriesOf(record.mappings)) {
      this.mappings.push(new Mapping(this.shapeBy).import(entry))
    }
    return this
  }

  setShapeBy(shapeBy: string) {
    // Applies to mappings added later; existing ones keep the value they were created with.
    this.shapeBy = shapeBy
    this.notify()
    return this
  }

  removeMapping(id: string) {
    // Puts a new array in place, so one obtained earlier from getMappings still contains the
    // removed entry.
    this.mappings = this.mappings.filter((mapping) => mapping.id !== id)
    this.notify()
  }

  toggleMapping(id: string) {
    const mapping = this.getMappingById(id)
    // An unknown id changes nothing and notifies nobody.
    if (!mapping) return
    mapping.setHidden(!mapping.hidden)
    this.notify()
  }

  getMappings() {
    return this.mappings
  }

  getMappingById(id: string) {
    return this.mappings.find((mapping) => mapping.id === id)
  }

  getMappingCount() {
    return this.mappings.length
  }
}
