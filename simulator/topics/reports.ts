// The texts that a unit writes about itself: its system report, and a day's HACCP report.
import { XmlAction } from '@/unit/wire/vocabulary'
import { formatDate, formatTime, formatUtcDate } from '../display'
import { displayNumber } from '../plant/quantities'
import { isMainValue, mainValueText } from '../plant/readings'
import type { Unit } from '../state'
import { reply, type Topic } from '../wire/command'
import { csv } from './exportedFiles'
import { writeFile } from './files'
import {
  type HistoryPoint,
  isDefrostingAt,
  loggedPoints,
  loggedTimes,
  valueAt,
} from './historyPoints'
import { identityOf, isOlderUnit } from './units'

const REPORT = 'report.txt'
const HOUR = 3600
/**
 * Counts 0 to 23. The same numbers head the columns and place each hour, so hour 2 begins 7200
 * seconds after the start of the report.
 */
const HOURS = Array.from({ length: 24 }, (_, hour) => hour)

export const reports: Topic = {
  [XmlAction.READ_REPORT]: (unit) => {
    // An older unit writes the report into another area and answers with the bare file name,
    // without a temp/ prefix or an access area.
    if (isOlderUnit(unit)) {
      writeFile(unit, 'ramdisk_html', REPORT, systemReport(unit))
      return reply({ operation: 'Success', filename: REPORT })
    }
    // The answer says temp/report.txt in both cases, but the place of the file differs: with the
    // flag set it lies in temp and access_area stays undefined, otherwise it lies in ramdisk and
    // the answer says so.
    const access_area = unit.record.reportNamesNoArea ? undefined : 'ramdisk'
    writeFile(unit, access_area ?? 'temp', REPORT, systemReport(unit))
    return reply({ filename: `temp/${REPORT}`, access_area })
  },
}

/** The air temperature of each case. */
export function haccpPoints(unit: Unit) {
  return loggedPoints(unit).filter((point) => point.device.role === 'case' && isMainValue(point))
}

/** The 24 hours from `start`, in seconds on the unit's clock. */
export function haccpReport(unit: Unit, points: HistoryPoint[], start: number) {
  // Each point becomes two rows under the same name, first the 24 values and then the 24 defrost
  // marks. flatMap keeps both as rows of their own.
  const lines = points.flatMap((point) => {
    const hours = HOURS.map((hour) => haccpHour(unit, point, start + hour * HOUR))
    const { name } = point.device.record
    return [
      [name, ...hours.map(({ value }) => value)],
      [name, ...hours.map(({ defrost }) => (defrost ? 'Y' : 'N'))],
    ]
  })
  return csv([
    ['HACCP Report'],
    [`Store:${identityOf(unit).store_name}`],
    ['Unit', unit.address],
    ['Date', formatUtcDate(unit, start * 1000)],
    ['Hour', ...HOURS],
    ...lines,
  ])
}

/** The hour's first sample, and whether any of its samples lies in a defrost. */
function haccpHour(unit: Unit, point: HistoryPoint, start: number) {
  // Ending one second short keeps a sample on the next full hour out of this one: from 3600 the
  // range runs to 7199, and 7200 belongs to the following hour.
  const times = loggedTimes(unit, point, start, start + HOUR - 1)
  const value = times[0] === undefined ? undefined : valueAt(unit, point, times[0])
  // An hour without samples and a NaN sample both leave an empty cell, so the columns stay in
  // line. A value of 0 is not missing and is printed.
  const isMissing = value === undefined || Number.isNaN(value)
  return {
    value: isMissing ? '' : displayNumber(unit, point.quantity, value),
    defrost: times.some((time) => isDefrostingAt(unit, point, time)),
  }
}

function systemReport(unit: Unit) {
  const { store_name, unit_name, sys_model_name, software } = identityOf(unit)
  const now = unit.site.now()
  const devices = unit.devices.map((device) => {
    const { addr = '', modelname = '' } = device.fields
    const name = device.record.name.padEnd(28)
    return `${addr.padEnd(9)} ${name} ${modelname.padEnd(14)} ${mainValueText(unit, device)}`
  })
  // The empty last entry makes the text end with a line break.
  return [
    'System Report',
    `Store: ${store_name}`,
    `Unit ${unit.address}: ${unit_name}`,
    `Model: ${sys_model_name}`,
    `Software: ${software}`,
    `Written: ${formatDate(unit, now)} ${formatTime(unit, now)}`,
    '',
    `Devices: ${devices.length}`,
    ...devices,
    '',
  ].join('\r\n')
}
