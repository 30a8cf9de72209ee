/*
 * Tests the two editors reached from the Files page: one for device files and one for the address
 * map. Both tests fill in rows, press save with faults in the form, mend them and compare the
 * whole file. Incomplete rows are left in on purpose, to show which of them hold the file back and
 * which do not.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { PUMP } from '../../testing/deviceDescriptions'
import { deviceEditor, WITH_EDITORS } from '../pages/deviceEditors'
import { test } from '../support/fixtures'

test('a device file is saved, opened and saved again', async ({ enterApp }) => {
  const { page } = await enterApp('/files', WITH_EDITORS)
  const editor = deviceEditor(page)
  await page.getByRole('link', { name: /party device files/ }).click()
  await editor.fill({
    fileName: 'pump',
    description: 'Brine pump',
    deviceGroup: ['HVAC'],
    model: 'P-1',
  })
  await editor.add('parameters.0', {
    ...{ address: '40', description: 'Speed, set', storageType: ['F32'], unit: ['RPM'], max: '0' },
    ...{ logEnabled: true, messageType: ['HOLDING_REGISTER'], conversion: ['float32_LSW_MSW'] },
  })
  // A row without any entry. Tab runs through it to show that passing by fills nothing in, and it
  // does not stop the save below.
  await editor.add('parameters.1')
  for (let field = 0; field < 8; field++) await page.keyboard.press('Tab')
  expect(await editor.field('parameters.1.conversion').isDisabled()).toBe(true)
  await editor.add('alarms.0', { name: 'No address' })
  await editor.field('alarms.0.address').press('Tab')
  await editor.add('alarms.1', {
    ...{ address: '40,001', name: 'Dry run', messageType: ['INPUT REGISTER'] },
    ...{ bit: ['9'], negated: true },
  })

  // One press marks both faults, the comma in "Speed, set" and the one in `40,001`. The focus goes
  // to the first, and the alarm's message is read without pressing again.
  await editor.button(en.t948).click()
  await editor.field('parameters.0.description').and(page.locator(':focus')).waitFor()
  expect(await editor.errorOf('parameters.0.description').innerText()).toBe(en.t3272)
  await editor.fill({ 'parameters.0.description': 'Speed' })
  expect(await editor.errorOf('alarms.1.address').innerText()).toBe(en.t5250)
  await editor.fill({ 'alarms.1.address': '41' })
  expect(await editor.save(en.t948)).toEqual({ name: 'pump.ed3', text: PUMP })

  await editor.button(en.t946).click()
  // With nothing filled in, the file still gets a name, `file.ed3`, and a device group.
  expect(await editor.save(en.t948)).toEqual({
    name: 'file.ed3',
    text: expect.stringMatching(/<DEVICE_GROUP> 4\r.*\n0,0,1\r/s),
  })
  // Raises the number before the first alarm row from 1 to 2 without adding a row, and the file is
  // refused.
  await editor.open('pump.ed3', PUMP.replace('1\r\n001,\t0,\t41', '2\r\n001,\t0,\t41'))
  await editor.parseError.getByText('File format error.').waitFor()
  await editor.open('pump.ed3', PUMP)
  await editor.row('alarms.0').waitFor()
  // A good file opened afterwards clears the message about the bad one.
  expect(await editor.parseError.count()).toBe(0)
  expect((await editor.save(en.t948)).text).toBe(PUMP)
})

test('the address map holds the rows that have a device and an address', async ({ enterApp }) => {
  const { page } = await enterApp('/files', WITH_EDITORS)
  const editor = deviceEditor(page)
  await page.getByRole('link', { name: en.t931 }).click()
  await editor.add('mapping.0', { device: ['Gas_Detector_3'], address: '12' })
  await editor.add('mapping.1', { device: ['Gas_Detector_2'] })
  await editor.field('mapping.1.address').press('Tab')
  // Leaving the field must not put a number in; an empty address is what keeps this row out of the
  // map.
  expect(await editor.field('mapping.1.address').inputValue()).toBe('')
  await editor.add('mapping.2', { address: '7' })
  await editor.add('mapping.3', { device: ['Coffee_Machine'], address: '0x10' })
  await editor.button(en.t266).click()
  expect(await editor.errorOf('mapping.3.address').innerText()).toBe(en.t5250)
  // 500 is a proper number but beyond the range, so the message differs from that for `0x10`. The
  // 200 entered next is the highest value allowed.
  await editor.fill({ 'mapping.3.address': '500' })
  await editor.button(en.t266).click()
  await editor.errorOf('mapping.3.address').getByText('Enter a value from 1 to 200.').waitFor()
  await editor.fill({ 'mapping.3.address': '200' })

  // Rows 1 and 2 each lack a part and are left out without a message. The file name has no
  // extension, and no line break follows `<END>`.
  expect(await editor.save(en.t266)).toEqual({
    name: '3rdpartymap',
    text: 'Name       Address\r\n<START>\r\nGas_Detector_3\t12\r\nCoffee_Machine\t200\r\n<END>',
  })
})
