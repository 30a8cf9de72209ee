/*
 * Decides whether a live value meets the conditions of a rule, and keeps these conditions with two
 * colour switches. Conditions creates, imports and removes the entries, while each Condition
 * judges a value by itself. Adding, removing and switching call notify; imported entries and the
 * setters of a single Condition do not.
 */
import { entriesOf, importFields } from './importFields'
import { Subscribable } from './Subscribable'

/** A live value, what it is compared with, or the argument of a cell action. */
export type RuleValue = string | number | boolean | null | undefined

type Operator = 'eq' | 'ne' | 'gt' | 'ge' | 'lt' | 'le'

export type ConditionRecord = Partial<Pick<Condition, 'id' | 'color' | 'operator' | 'value'>>

export interface ConditionsRecord {
  gradientColors?: boolean
  invertColors?: boolean
  conditions?: readonly ConditionRecord[]
}

/** One test of a live value. */
export class Condition {
  id = 0
  color = ''
  operator?: Operator
  value?: RuleValue

  import(record: ConditionRecord) {
    importFields(this as Condition, record, ['id', 'color', 'operator', 'value'])
    return this
  }

  setColor(color: string) {
    this.color = color
    return this
  }

  setOperator(option: { value: Operator }) {
    this.operator = option.value
    return this
  }

  setValue(value: RuleValue) {
    this.value = value
    return this
  }

  isFulfilled(liveValue: RuleValue): boolean {
    // Equality is strict while order converts: the text "5" is "ge" the number 5, yet not "eq" to
    // it.
    const order = compare(liveValue, this.value)
    switch (this.operator) {
      case 'eq':
        return liveValue === this.value
      case 'ne':
        return liveValue !== this.value
      case 'gt':
        return order > 0
      case 'ge':
        return order >= 0
      case 'lt':
        return order < 0
      case 'le':
        return order <= 0
      // A new condition has no operator and is not fulfilled by any value until one is set.
      default:
        return false
    }
  }
}

/** Two texts go by their character codes, all else as numbers; NaN when one is no number. */
function compare(left: RuleValue, right: RuleValue): number {
  // The text "10" against the text "9" gives -1, against the number 9 it gives 1. Null counts as
  // 0; undefined gives NaN, which fails all four order tests.
  if (typeof left !== 'string' || typeof right !== 'string') return Number(left) - Number(right)
  return Number(left > right) - Number(left < right)
}

export class Conditions extends Subscribable {
  conditions: Condition[] = []
  #gradientColors = false
  #invertColors = false

  get gradientColors() {
    return this.#gradientColors
  }

  set gradientColors(isOn: boolean) {
    this.#gradientColors = isOn
    this.notify()
  }

  get invertColors() {
    return this.#invertColors
  }

  set invertColors(isOn: boolean) {
    this.#invertColors = isOn
    this.notify()
  }

  addCondition() {
    const lastId = this.conditions.at(-1)?.id
    const condition = new Condition()
    // Counts on from the last id, not from the length: after removing 1 from 0, 1, 2 the next is
    // 3, where the length would repeat 2.
    condition.id = typeof lastId === 'number' ? lastId + 1 : 0
    this.conditions.push(condition)
    this.notify()
    return condition
  }

  importConditions(record: ConditionsRecord) {
    // An import can turn the switches on but not off, and it adds its conditions to those already
    // present.
    if (record.gradientColors) this.gradientColors = true
    if (record.invertColors) this.invertColors = true
    for (const entry of entriesOf(record.conditions)) {
      this.conditions.push(new Condition().import(entry))
    }
    return this
  }

  removeCondition(id: number) {
    this.conditions = this.conditions.filter((condition) => condition.id !== id)
    this.notify()
  }

  getConditionById(id: number) {
    return this.conditions.find((condition) => condition.id === id)
  }

  getConditions() {
    return this.conditions
  }

  toJSON(): ConditionsRecord {
    // Goes through the getters because JSON.stringify does not see private fields.
    const { gradientColors, invertColors, conditions } = this
    return { gradientColors, invertColors, conditions }
  }
}
