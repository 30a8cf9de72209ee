/*
 * Holds four on/off flags in one private object and calls notify on each write, even when the
 * value stays the same. The accessors make them look like plain fields, and toJSON hands out a
 * copy, since private fields would be missing from the JSON.
 */
import { importFields } from './importFields'
import { Subscribable } from './Subscribable'

/**
 * Both the flag type and the list of imported fields derive from this.
 */
const FLAGS = ['assetName', 'parameterName', 'unit', 'address'] as const

export type DisplayFlag = (typeof FLAGS)[number]
export type DisplayRecord = Partial<Record<DisplayFlag, boolean>>

/** What a label shows beside its value. */
export class Display extends Subscribable {
  readonly #flags = { assetName: false, parameterName: false, unit: false, address: false }

  get assetName() {
    return this.#flags.assetName
  }

  set assetName(isShown: boolean) {
    this.#show('assetName', isShown)
  }

  get parameterName() {
    return this.#flags.parameterName
  }

  set parameterName(isShown: boolean) {
    this.#show('parameterName', isShown)
  }

  get unit() {
    return this.#flags.unit
  }

  set unit(isShown: boolean) {
    this.#show('unit', isShown)
  }

  get address() {
    return this.#flags.address
  }

  set address(isShown: boolean) {
    this.#show('address', isShown)
  }

  import(record: DisplayRecord) {
    importFields(this as Display, record, FLAGS)
    return this
  }

  toJSON() {
    return { ...this.#flags }
  }

  #show(flag: DisplayFlag, isShown: boolean) {
    this.#flags[flag] = isShown
    this.notify()
  }
}
