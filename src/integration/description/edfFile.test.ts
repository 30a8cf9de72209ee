import { expect, test } from 'vitest'
import { GAS_DETECTOR } from '../../../simulator/topics/deviceFiles'
import { METER, PUMP, rowsOf } from '../../../testing/deviceDescriptions'
import type { EdfParameter } from './edfDocument'
import { formatDynListLabels, parseDynListLabels } from './labelLists'
import { parseEdfFile } from './parseEdfFile'
import { writeEdfFile } from './writeEdfFile'

/**
 * The parser yields no file name, so the caller has to supply the one to write with.
 */
function rewritten(text: string, fileName = 'meter1') {
  const document = parseEdfFile(text)
  return writeEdfFile({ ...document, fileName }, document.basicInfo.deviceCategory)
}

test('a file comes back as it was, whatever its line ends', () => {
  expect(rewritten(METER)).toBe(METER)
  expect(rewritten(METER.replaceAll('\r', ''))).toBe(METER)
  expect(rewritten(GAS_DETECTOR, 'gasdet')).toBe(GAS_DETECTOR)
})

// The row without an address is left out, so the one at address 0 gets number 001.
test('what is absent or cleared is written as its stand-in', () => {
  const text = writeEdfFile({
    parameters: [{ description: 'No address' }, { address: 0, min: '', max: '', def: '' }],
    alarms: [{}],
    dynlists: [{}],
  })
  expect(rowsOf(text, 'PARAMETER_SECTION').join('\n')).toBe(
    '001,0,0,0,0,0,0,W,W,0,-100,100,0,1,W| | 0,0,0,6',
  )
  expect(text).toContain('\n001,\t0,\t0,\t0,\t0,\t0|Alarm 0\r')
  expect(text).toContain('\n01,e,Dyn_01,1,\r')
  // Without rows, these optional sections must be missing altogether, not present and empty.
  expect(writeEdfFile({})).not.toMatch(/ALARM|DYN_LIST|DEVICE_SPECIFIC/)
})

test.each<[EdfParameter, string]>([
  [{ min: 200 }, '200,200,200'],
  [{ max: -200 }, '-200,-200,-200'],
  [{ min: 5, max: 50 }, '5,5,50'],
  [{ def: 500, min: '' }, '500,-100,500'],
  [{ def: -500, max: 20 }, '-500,-500,20'],
])('the stand-ins beside %j leave room for it', (limits, written) => {
  const text = writeEdfFile({ parameters: [{ address: 1, ...limits }] })
  const [row = []] = rowsOf(text, 'PARAMETER_SECTION')
  expect(row.slice(9, 12).join()).toBe(written)
})

// Parameters 1 and 3 carry tag 1, so its line reads "2 1 3": the count, then the numbers. Tags 109
// and 0 are not counted and name just their parameter.
test('a counted tag has its count before the parameters, also for one', () => {
  const tags = [[109, 1], [2], [1, 0]]
  const parameters = tags.map(
    (values): EdfParameter => ({
      address: 1,
      deviceSpecificTags: values.map((value) => ({ value, label: 'As chosen' })),
    }),
  )
  const text = writeEdfFile({ parameters })
  expect(text).toContain(
    '<0109_EVAP_CASE_STATUS1> 1 \r\n<0001_POLLING_INDEXES> 2 1 3 \r\n<0002_VIP_ALM_LIST> 1 2 \r\n<0000_MAIN_SWITCH> 3 \r\n',
  )
  // The extra line has a tag number that the enum lacks, and the reader must skip it.
  const read = parseEdfFile(text.replace('<0002', '<0500_UNKNOWN> 1\r\n<0002')).parameters
  expect(read.map((one) => one.deviceSpecificTags?.map(({ value }) => value))).toEqual(tags)
})

test.each([
  ['a limit that is no number', '\t5,\t5,', '\t5,\tabc,', '\t5,\t-100,'],
  ['an empty limit', '\t5,\t5,', '\t5,\t,', '\t5,\t0,'],
  ['an unknown type letter', '200,\tW,\tW', '200,\tX,\tX', '200,\tW,\tW'],
  ['a bit beyond its parameter', '\t3,\t15,', '\t3,\t20,', '\t3,\t15,'],
  ['an alarm on no parameter', '\t3,\t15,', '\t4,\t15,', '\t0,\t0,'],
  ['an unknown unit', '002,\t9,', '002,\t77,', '002,\t77,'],
])('%s', (_, original, read, written) => {
  expect(rewritten(METER.replace(original, read))).toBe(METER.replace(original, written))
})

// Positions 0 and 3 are removed, while 1 stays because a parameter uses it. The references 4, 2
// and 1 therefore become 2, 1 and 0.
test('spare groups go unless a parameter stands in them, and parameters keep their groups', () => {
  const text = METER.replace(
    '2\r\n01,\t0| Parameters\r\n02,\t1| Service',
    '5\r\n01,1|Not used\r\n02,1|Not used\r\n03,0|Main\r\n04,Not used\r\n05,0|Last',
  )
    .replace('\t0,\t1,\tW| Relay', '\t4,\t1,\tW| Relay')
    .replace('\t0,\t1,\tR| Power', '\t2,\t1,\tR| Power')
  const { groups, parameters } = parseEdfFile(text)
  expect(groups).toHaveLength(3)
  expect(parameters.map(({ groupIndex }) => groups[Number(groupIndex?.value)]?.name)).toEqual([
    'Last',
    'Main',
    'Not used',
  ])
})

// The letter F stands for F16 in an EDF file, although the other dialect uses it for F32.
test("a file of the Files page's dialect is read as far as it goes", () => {
  const { groups, parameters } = parseEdfFile(PUMP)
  expect(groups.map(({ name }) => name).join()).toBe(
    'Alarms,Writable Parameters,Read only Parameters',
  )
  expect(parameters.map(({ storageType }) => storageType?.label)).toEqual(['F16', 'U16'])
})

const upTo = (mark: string) => METER.slice(0, METER.indexOf(mark))

// The huge count agrees with its repetition and passes the count check, so reading must stop at
// the first row that is not there.
test.each([
  ['Parameter Section not found.', upTo('002,')],
  ['Invalid parameter size', METER.replace('3,3,1', '3,3,2')],
  ['Invalid Parameter entry', METER.replace(/002,\t9.*/, '002,9,6')],
  ['Invalid Alarm entry', METER.replace(/001,\t0,\t3.*/, '001,0,3')],
  ['Invalid DynList Entry', METER.replace(',Off,0,On,1', '')],
  ['Internal Error', METER.replace('3,3,1', '2000000000,2000000000,1')],
  ['Internal Error', METER.replace('1| Service', 'Service')],
  ['Internal Error', upTo('Above 70')],
])('%s (%#)', (fault, text) => {
  // The basic information is read before the lists and survives, but a fault in one list discards
  // them all.
  expect(parseEdfFile(text)).toMatchObject({
    ...{ parseError: true, parseErrorMessage: `File format error: ${fault}` },
    ...{ parameters: [], alarms: [], groups: [], dynlists: [], basicInfo: { model: 'EM-3' } },
  })
})

test.each(['', '\x89PNG', METER.replace('TYPE> 3', 'TYPE> 2')])('another layout (%#)', (text) => {
  expect(parseEdfFile(text).parseErrorMessage).toBe('Unsupported EDF Layout type')
})

// An entry keeps just its first two parts, and a closing semicolon adds an empty entry.
test.each([
  ['', ''],
  ['A:1;B:2', 'A:1; B:2'],
  ['A', 'A:'],
  ['A:1:2;', 'A:1; :'],
])('the label list "%s" comes out of its dialog as "%s"', (text, applied) => {
  expect(formatDynListLabels(parseDynListLabels(text))).toBe(applied)
})
