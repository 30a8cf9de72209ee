import type { RuleValue } from './Conditions'
import { importFields } from './importFields'

const FIELDS = [
  'sourceId',
  'unit',
  'units',
  'parameterName',
  'deviceName',
  'decimal',
  'address',
  'paramIndex',
] as const

export type DataSourceRecord = Partial<Pick<DataSource, (typeof FIELDS)[number]>>

/** Where a rule's live value comes from. */
export class DataSource {
  /** A data-point id. */
  sourceId = ''
  deviceName = ''
  /** Digits after the decimal point. */
  decimal = 1
  parameterName = ''
  /** The text beside the value. */
  units = ''
  /** The value of a chosen unit option. */
  unit?: string
  address = ''
  /** The parameter's index within its device, as the unit numbers it. */
  paramIndex = 0

  import(record: DataSourceRecord) {
    importFields(this as DataSource, record, FIELDS)
    return this
  }

  convertFixedDecimal(value: RuleValue): string {
    return Number.parseFloat(String(value)).toFixed(this.decimal)
  }

  getUnit() {
    return this.unit
  }

  setUnit(option: { value: string }) {
    this.unit = option.value
    return this
  }

  getSourceId() {
    return this.sourceId
  }

  setSourceId(sourceId: string) {
    this.sourceId = sourceId
    return this
  }

  getDeviceName() {
    return this.deviceName
  }

  setDeviceName(deviceName: string) {
    this.deviceName = deviceName
    return this
  }

  getParameterName() {
    return this.parameterName
  }

  setParameterName(parameterName: string) {
    this.parameterName = parameterName
    return this
  }

  getUnits() {
    return this.units
  }

  setUnits(units: string) {
    this.units = units
    return this
  }

  getDecimal() {
    return this.decimal
  }

  setDecimal(decimal: number) {
    this.decimal = decimal
    return this
  }

  getAddress() {
    return this.address
  }

  setAddress(address: string) {
    this.address = address
    return this
  }

  getParamIndex() {
    return this.paramIndex
  }

  setParamIndex(paramIndex: number) {
    this.paramIndex = paramIndex
    return this
  }
}
