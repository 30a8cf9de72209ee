/*
 * Offers the sample rates of controllers and sensors, and an archive of the last day as CSV files.
 * The files are registered on loading, but their content is worked out from the plant's signals
 * when the registered function is called. The menu action only tells the client their names, taken
 * from the same record, so the two cannot drift apart.
 */
import { ComboCode } from '@/unit/devices/enumerations'
import type { Device } from '../../../plant/layOutDevices'
import { displayNumber } from '../../../plant/quantities'
import { plantTime, signalsAt } from '../../../plant/signals'
import type { Unit } from '../../../state'
import { element, type Fields } from '../../../wire/xml'
import { csv } from '../../exportedFiles'
import { addGeneratedFile } from '../../files'
import { devicesOfCombo } from '../lists'
import { action, all, label, paged, select, toggle } from '../rows'
import { addMenus } from '../tables'
import { controllersOf } from './network'

const SAMPLE_RATES = ['Off', '30 s', '2 min', '10 min', '30 min', '1 h']
const PAGES = 3
const HOUR = 3600_000

/** From 250 up a `devicetype` brings no options; it marks the row that a search can match. */
const A_DEVICE = { devicetype: 250 }

const ARCHIVE_FILES = {
  'case_history.csv': ComboCode.COMBO_EVAPS,
  'sensor_history.csv': ComboCode.COMBO_SI,
}

for (const [name, combo] of Object.entries(ARCHIVE_FILES)) {
  addGeneratedFile('ramdisk', name, (unit) => archiveOf(unit, devicesOfCombo(unit, combo)))
}

addMenus({
  20091: { 7: { label: 'History', opens: 20001 }, 11: { label: 'Archive', opens: 20034 } },
  20001: {
    1: { label: 'Controllers', rows: (subject) => sampleRateRows(controllersOf(subject)) },
    3: {
      label: 'Sensors',
      rows: ({ unit }) => sampleRateRows(devicesOfCombo(unit, ComboCode.COMBO_SI), A_DEVICE),
    },
  },
  20034: { 0: { label: 'History archive', rows: archiveRows() } },
})

function sampleRateRows(devices: Device[], fields?: Fields) {
  // A device's two rows form one entry, so that `paged` never parts a name from its rate. Value 2
  // stands for '2 min'.
  const entries = devices.map(({ record, fields: { addr } }) => [
    label(record.name, addr, { fields }),
    select(' Sample rate', SAMPLE_RATES, { value: 2, ind: 1 }),
  ])
  // The headings repeat on every page; the devices fill at most three. Seven devices give ceil(7 /
  // 3) = 3 a page, so 3, 3 and 1. Without devices there is nothing to deal out, and the page size
  // of 0 is not used.
  return [
    ...all({ page: 'every' }, [
      label('Warning: Back up Log as needed'),
      label('Modify Datapoint Sample Rate below'),
      label('Datapoint', 'Sample rate'),
    ]),
    ...paged(entries, Math.ceil(entries.length / PAGES)),
  ]
}

function archiveRows() {
  const files = Object.keys(ARCHIVE_FILES).map((name) =>
    element('file', { access_area: 'ramdisk' }, name),
  )
  return [
    toggle('Archive every night', true),
    action('Export archive', { answer: [element('archive_files', {}, files)] }),
  ]
}

/** The last day, hour by hour. */
function archiveOf(unit: Unit, devices: Device[]) {
  // Down to the full hour: at 14:25 the last sample is that of 14:00, and the first, 23 hours
  // earlier, that of 15:00 the day before.
  const lastHour = Math.floor(plantTime(unit) / HOUR) * HOUR
  const times = Array.from({ length: 24 }, (_, place) => lastHour - (23 - place) * HOUR)
  const sample = (time: number) => (device: Device) =>
    displayNumber(unit, device.model.quantity, signalsAt(device, time).value)
  // Heading and samples go through `devices` in the same order, which keeps each value under its
  // name.
  return csv([
    ['Time', ...devices.map(({ record }) => record.name)],
    ...times.map((time) => [new Date(time).toISOString(), ...devices.map(sample(time))]),
  ])
}
