/*
 * Checks which parameters each summary picks, in which order and column, and what it shows when a
 * value is missing or the device is off line. The records are built with `toStatusRecord`, so its
 * merging of sources is tested along with the summaries. In the table a summary is written as one
 * line of names, with a bar between the columns.
 */
import { expect, test } from 'vitest'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { DeviceGroupType } from '@/unit/devices/enumerations'
import { type StatusRecord, toStatusRecord } from './statusRecord'
import {
  type Summary,
  summarizeCase,
  summarizeCondenser,
  summarizeDrive,
  summarizeReceiver,
  summarizeSuction,
} from './summarySets'

const NODE = { id: '1', groupType: DeviceGroupType.DEVICE_ONLY, deviceType: 'refrig' } as const

/**
 * The tag doubles as the name, so the names in a summary tell which tags were picked.
 */
const named = (tags: string) => tags.split(' ').map((tag) => ({ tag, name: tag, value: '1' }))
const withValues = (tags: string, fields?: DeviceRecord) =>
  toStatusRecord({ ...NODE, ...fields }, named(tags))
/**
 * Leaves `parameters` empty, so whatever a summary finds comes from the details.
 */
const withDetails = (tags: string, fields?: DeviceRecord) =>
  toStatusRecord({ ...NODE, devicedetails: { devicedetail: named(tags) }, ...fields })

/**
 * Deliberately not in the order of the sets: the expected columns follow the sets, not the device.
 */
const SUCTION_TAGS = 'ss sd po pc running_cap reference nightstatus to'
const NESTED = [...named('prec trec'), { devicedetails: { devicedetail: named('vrec') } }]

// biome-ignore format: a table reads best with one row to a line
test.each<[string, (device: StatusRecord) => Summary, StatusRecord, string]>([
  ['a case', summarizeCase, withValues('casetemp1 vrcstate evapstat1 evapintemp1 evapouttemp1 valve1 supertemp1 superref1 liquidin1 vaporout1 deftemp1'),
    'casetemp1 | vrcstate evapstat1 evapintemp1 CPT | valve1 supertemp1 superref1 liquidin1 vaporout1'],
  ['a case without its air temperature', summarizeCase, withValues('setpoint1 evapouttemp1 vrcstate'),
    'evapouttemp1 | vrcstate evapouttemp1 CPT | '],
  ['a chilled group', summarizeSuction, withValues(SUCTION_TAGS, { suction: '1', status: 'Normal' }),
    'to | t3882 nightstatus reference running_cap | pc po sd ss'],
  ['a frozen group', summarizeSuction, withDetails(SUCTION_TAGS, { suction: '2' }),
    'to | nightstatus reference running_cap | po sd ss'],
  ['a group that is neither', summarizeSuction, withValues(SUCTION_TAGS),
    'to | nightstatus reference running_cap nightstatus | pc po sd ss po'],
  ['a gas cooler', summarizeCondenser, withDetails('tc pgc reference v3gc_OD'),
    'pgc | reference | pgc v3gc_OD'],
  ['a receiver with nested details', summarizeReceiver, toStatusRecord({ ...NODE, devicedetails: { devicedetail: NESTED } }),
    'prec | trec | vrec'],
  ['a drive', summarizeDrive, withValues('drive_ref_min drive_ref_max drive_mtr_amp drive_anlg_53 curr_kw drive_mtr_hz', { status: 'Running' }),
    'drive_mtr_hz | curr_kw drive_anlg_53 drive_mtr_amp drive_ref_max drive_ref_min'],
])('the summary of %s', (_, summarize, device, expected) => {
  const { main, primary, secondary } = summarize(device)
  // A drive has no `secondary` and gives two columns. An empty `secondary` still counts as one,
  // hence the expected text that ends in a bar and a blank.
  const columns = [[main], primary, ...(secondary ? [secondary] : [])]
  const names = columns.map((column) => column.map((parameter) => parameter?.name).join(' '))
  expect(names.join(' | ')).toBe(expected)
})

test.each([summarizeCase, summarizeDrive])(
  'a main value that is missing is the own one',
  (summarize) => {
    // Both are found by tag but carry no value, which has to count as missing. One device serves
    // both summaries, as each looks for its own tag.
    const unread = [
      { tag: 'casetemp1', name: 'u17' },
      { tag: 'drive_mtr_hz', name: 'Frequency' },
    ]
    const device = toStatusRecord({ ...NODE, value: '4.0 °C' }, unread)
    expect(summarize(device).main?.value).toBe('4.0 °C')
  },
)

test('the freshest source of a parameter stands first', () => {
  const from = (value: string) => [{ tag: 'po', value }]
  // The same tag from three sources, none of which is dropped: the look-up relies on their order
  // alone.
  const { parameters } = toStatusRecord({ ...NODE, parameters: from('polled') }, from('read'), {
    parameters: from('listed'),
  })
  expect(parameters.map(({ value }) => value)).toEqual(['read', 'polled', 'listed'])
})

test.each([{ online: '0' }, { status: 'Offline' }])('a device with %o has no value', (fields) => {
  // The record has a value of its own here, so the test shows that it is cleared and not merely
  // absent.
  const device = withValues('casetemp1', { value: '4.0 °C', ...fields })
  expect(device.value).toBeUndefined()
  expect(summarizeCase(device).isOffline).toBe(true)
})
