/*
 * Numbers the special roles of parameters and works out, once at load, which of them a device
 * category offers and which it demands. The main switch and the counted tags are offered
 * everywhere. A name pattern adds the EVAP_ tags for evaporation, and the TOTAL_ and PEAK_ tags
 * for meters. The order of the constants matters, since commonTagsAnd reads COMMON_TAGS while the
 * table is being built.
 */
import { DeviceCategory, optionOf, optionsOf } from './enumerations'

/** The special roles that a parameter can have for the unit. */
export enum DeviceSpecificTag {
  /**
   * Number and name both go into the file: 105 is written as 0105_EVAP_CASE_TEMP1, so renaming a
   * member changes the output.
   */
  MAIN_SWITCH = 0,
  POLLING_INDEXES = 1,
  VIP_ALM_LIST = 2,
  SUMMARY_SET_LIST = 3,
  SUMMARY_MSR_LIST = 4,
  EVAP_CASE_TEMP1 = 105,
  EVAP_CASE_STATUS1 = 109,
  EVAP_CASE_DEFROST_OFF = 121,
  EVAP_CASE_DEFROST = 137,
  EVAP_CASE_NIGHTSB = 138,
  EVAP_CASE_INJECT_ON = 139,
  EVAP_CASE_LIGHT = 140,
  EVAP_CASE_SETPOINT1 = 153,
  EVAP_WR_TARGET_TYPE = 171,
  G3P_VERIFICATION_PARMS = 801,
  TOTAL_POWER_1 = 810,
  TOTAL_POWER_2 = 811,
  TOTAL_POWER_3 = 812,
  TOTAL_POWER_4 = 813,
  TOTAL_ENERGY_1 = 814,
  TOTAL_ENERGY_2 = 815,
  TOTAL_ENERGY_3 = 816,
  TOTAL_ENERGY_4 = 817,
  PEAK_POWER_1 = 818,
  PEAK_POWER_2 = 819,
  PEAK_POWER_3 = 820,
  PEAK_POWER_4 = 821,
}

/** Several parameters may carry one of these. Every other tag marks a single parameter. */
export const COUNTED_DEVICE_SPECIFIC_TAGS: readonly number[] = [
  DeviceSpecificTag.POLLING_INDEXES,
  DeviceSpecificTag.VIP_ALM_LIST,
  DeviceSpecificTag.SUMMARY_SET_LIST,
  DeviceSpecificTag.SUMMARY_MSR_LIST,
  DeviceSpecificTag.G3P_VERIFICATION_PARMS,
]

/**
 * A category without an entry demands nothing. Missing tags are listed to the user in the order
 * given here.
 */
export const REQUIRED_TAGS: Record<number, readonly DeviceSpecificTag[]> = {
  [DeviceCategory.Evaporation]: [
    DeviceSpecificTag.EVAP_CASE_DEFROST,
    DeviceSpecificTag.EVAP_CASE_SETPOINT1,
    DeviceSpecificTag.EVAP_CASE_TEMP1,
    DeviceSpecificTag.EVAP_CASE_DEFROST_OFF,
    DeviceSpecificTag.MAIN_SWITCH,
  ],
  [DeviceCategory.HVAC]: [DeviceSpecificTag.MAIN_SWITCH],
}

const COMMON_TAGS = [DeviceSpecificTag.MAIN_SWITCH, ...COUNTED_DEVICE_SPECIFIC_TAGS]
const GENERAL_TAGS = COMMON_TAGS.map((tag) => optionOf(DeviceSpecificTag, tag))

export const DEVICE_SPECIFIC_TAGS_BY_CATEGORY = {
  General: GENERAL_TAGS,
  // One tag is offered under a shorter name than it has in the file.
  Evaporation: commonTagsAnd(/^EVAP_/).map((tag) =>
    tag.value === DeviceSpecificTag.EVAP_CASE_STATUS1 ? { ...tag, label: 'EVAP_CASE_STATUS' } : tag,
  ),
  Pack: GENERAL_TAGS,
  Display: GENERAL_TAGS,
  HVAC: GENERAL_TAGS,
  Meter: commonTagsAnd(/^(TOTAL|PEAK)_/),
  Drive: GENERAL_TAGS,
  Fan: GENERAL_TAGS,
  Light: GENERAL_TAGS,
  Leak: GENERAL_TAGS,
}

/**
 * The enum's reverse lookup turns the number into the member name that keys the table.
 */
export function tagsOfCategory(category: DeviceCategory) {
  return DEVICE_SPECIFIC_TAGS_BY_CATEGORY[DeviceCategory[category] as keyof typeof DeviceCategory]
}

/**
 * A tag passes by its number if it is common, or by its label if that fits the pattern.
 */
function commonTagsAnd(names: RegExp) {
  return optionsOf(DeviceSpecificTag).filter(
    ({ value, label }) => COMMON_TAGS.includes(value) || names.test(label),
  )
}
