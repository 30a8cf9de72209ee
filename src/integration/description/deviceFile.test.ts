/*
 * Checks the Files page's dialect: which fields the writer derives from a parameter's settings,
 * what a read followed by a write changes, and how much the parser keeps after a fault.
 */
import { expect, test } from 'vitest'
import { METER, PUMP, rowsOf } from '../../../testing/deviceDescriptions'
import { parseDeviceFile } from './parseDeviceFile'
import { deviceFileText } from './writeDeviceFile'

// Read-only alone sets logging to 6, group 2 and write function 0. A coil is written with function
// 5, otherwise it is 6.
test.each([
  [{ readonly: true }, '6,2,0'],
  [{ logEnabled: true }, '6,1,6'],
  [{ messageType: { value: 1, label: '' } }, '0,1,5'],
])('logging, group and write function of %j', (parameter, fields) => {
  const text = deviceFileText({ parameters: [{ address: 1, ...parameter }] })
  const [row = []] = rowsOf(text, 'PARAMETER_SECTION')
  expect([row[2], row[12], row[17]].join()).toBe(fields)
})

test('a row whose address is no number stays, and an alarm of no kind is a coil', () => {
  const text = PUMP.replace('40,\t40', '40,\tabc').replace('41,\t4,', 'abc,\t,')
  expect(deviceFileText({ ...parseDeviceFile(text), fileName: 'pump' })).toBe(
    PUMP.replace('40,\t40', '0,\t0').replace('41,\t4,', '0,\t1,'),
  )
})

// The last number counts the parameters kept: 2 when just the alarms are damaged, 0 when the
// parameters fail or an alarm's kind is unknown.
test.each([
  ['an uneven count', PUMP.replace('2,2,1', '2,1,1'), 0],
  ['a short parameter row', PUMP.replace(', \t3, \t6', ''), 0],
  ['a short alarm row', PUMP.replace(',\t1| Dry run', ''), 2],
  ['a file that ends among the alarms', PUMP.slice(0, PUMP.indexOf('Dry')), 2],
  ['a file of the other dialect, whose bit is no alarm kind', METER, 0],
  ['no text', undefined, 0],
])('%s is a format error', (_, text, parametersKept) => {
  const { parseError, parseErrorMessage, parameters, alarms } = parseDeviceFile(text)
  expect([parseError, parseErrorMessage]).toEqual([true, 'File format error.'])
  expect([parameters.length, alarms.length]).toEqual([parametersKept, 0])
})
