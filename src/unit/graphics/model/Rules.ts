/*
 * Keeps the ordered list of rules and turns stored records into live rules and back. Records enter
 * through `importRules`, which builds a `Rule` per entry, and the rule hands the nested parts to
 * its own conditions, mappings, data source and display. The position in the list decides a rule's
 * order, so the list methods renumber where positions may have shifted, and then notify. A rule's
 * own setters notify nobody.
 */
import { createUuid } from '@/lib/uuid'
import { Conditions, type ConditionsRecord } from './Conditions'
import { DataSource, type DataSourceRecord } from './DataSource'
import { Display, type DisplayRecord } from './Display'
import { entriesOf, importFields } from './importFields'
import { Mappings, type MappingsRecord } from './Mappings'
import { Subscribable } from './Subscribable'

interface RuleData {
  /** The place in the rule list, counted from 1. */
  order: number
  description: string
}

/** The look of the rule's label. */
export interface RuleStyles {
  fontSize?: string
  color?: string
  backgroundColor?: string
}

/** A rule as it is stored. A `Rule` is one too. */
export interface RuleRecord extends Partial<RuleData> {
  id?: string
  name?: string
  hidden?: boolean
  conditions?: ConditionsRecord
  mappings?: MappingsRecord
  dataSource?: DataSourceRecord
  display?: DisplayRecord
  styles?: RuleStyles
}

export function defaultData(): RuleData {
  return { order: 0, description: '' }
}

/** Ties one data point to cells of the drawing. */
export class Rule {
  id = createUuid()
  name: string
  hidden = false
  ruleData: RuleData
  readonly conditions = new Conditions()
  readonly mappings = new Mappings()
  readonly dataSource = new DataSource()
  readonly display = new Display()
  styles: RuleStyles = {}

  /**
   * The default is evaluated per call, so rules built without `ruleData` do not share one;
   * otherwise numbering one rule would renumber the others.
   */
  constructor(name: string, ruleData = defaultData()) {
    this.name = name
    this.ruleData = ruleData
  }

  import(record: RuleRecord) {
    importFields(this as Rule, record, ['id', 'name', 'hidden'])
    // Both are read from the top level of the record. A nested `ruleData`, as `getData` returns
    // it, is passed over, so a copy keeps its own fresh object.
    importFields(this.ruleData, record, ['order', 'description'])
    if (record.conditions) this.conditions.importConditions(record.conditions)
    if (record.mappings) this.mappings.importMappings(record.mappings)
    if (record.dataSource) this.dataSource.import(record.dataSource)
    if (record.display) this.display.import(record.display)
    if (record.styles) this.styles = { ...record.styles }
    return this
  }

  /** What a copy is made from: all but the id, the name and the styles. */
  getData() {
    const { hidden, ruleData, conditions, mappings, dataSource, display } = this
    return { hidden, ruleData, conditions, mappings, dataSource, display }
  }

  getDataSource() {
    return this.dataSource
  }

  getOrder() {
    return this.ruleData.order
  }

  setOrder(order: number) {
    this.ruleData.order = order
    return this
  }

  isHidden() {
    return this.hidden
  }

  setHidden(hidden: boolean) {
    this.hidden = hidden
    return this
  }

  getStyles() {
    return this.styles
  }

  setStyles(name: keyof RuleStyles, value: string | undefined) {
    this.styles = { ...this.styles, [name]: value }
    return this
  }
}

export class Rules extends Subscribable {
  rules: Rule[] = []

  addRule(name: string) {
    const rule = new Rule(name).setOrder(this.rules.length + 1)
    this.rules.push(rule)
    this.notify()
    return rule
  }

  copyRule(id: string) {
    const source = this.getRuleById(id)
    if (!source) return undefined
    // `getData` leaves out id and name, so the copy keeps its fresh id and the name given here.
    // For a source at index 0 the copy goes to index 1, and renumbering gives them orders 1 and 2.
    const copy = new Rule(`Copy of ${source.name}`).import(source.getData())
    this.rules.splice(this.rules.indexOf(source) + 1, 0, copy)
    this.setOrder().notify()
    return copy
  }

  changeRuleName(id: string, name: string) {
    const rule = this.getRuleById(id)
    if (!rule) return undefined
    rule.name = name
    this.notify()
    return rule
  }

  /**
   * Appends to the rules already there. An order in a record does not last, since the whole list
   * is renumbered afterwards.
   */
  importRules(records: readonly RuleRecord[] | undefined) {
    for (const record of entriesOf(records)) this.rules.push(new Rule('').import(record))
    this.setOrder().notify()
    return this
  }

  removeRule(id: string) {
    this.rules = this.rules.filter((rule) => rule.id !== id)
    this.setOrder().notify()
  }

  toggleRule(id: string) {
    const rule = this.getRuleById(id)
    if (!rule) return
    rule.setHidden(!rule.hidden)
    this.notify()
  }

  /**
   * Hands out the live array: a change made to it directly skips both renumbering and
   * notification.
   */
  getRules() {
    return this.rules
  }

  getRuleById(id: string) {
    return this.rules.find((rule) => rule.id === id)
  }

  getRulesCount() {
    return this.rules.length
  }

  /** Numbers the rules from 1, in list order. */
  setOrder() {
    for (const [position, rule] of this.rules.entries()) rule.setOrder(position + 1)
    return this
  }

  toJSON() {
    return this.rules
  }
}
