/*
 * Checks how point values, alarm and defrost marks and point lists are read from a simulated site
 * of two units, main and annex. Each test logs in through enter, which binds the reading functions
 * to that site, then changes the simulated devices or their answers and compares what comes back.
 * The command logs of the two units show what was sent, and so what was read again and what was
 * kept from before. Both units have points at the same nodes, so a mix-up between units shows as a
 * wrong name, value or mark.
 */
import { unzipSync } from 'fflate'
import { describe, expect, test } from 'vitest'
import { STORAGE_NAME } from '../../../../simulator/graphics/siteGraphics'
import { twoUnitSite } from '../../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../../simulator/sites/supermarket'
import { logInToSite } from '../../../../testing/logInToSite'
import type { UnitRecord } from '../../site/unitRecord'
import { getUnitUrl } from '../../site/unitUrls'
import { raiseLoginNumber } from '../../wire/loginNumber'
import { readGenericDevicePoints, readGenericParameterPoints, readIoPoints } from './pointLists'
import {
  createAlarmMarkReader,
  findPointAlarms,
  mergeDefrosts,
  readDefrostMarks,
} from './pointStates'
import { readDataPointValues } from './pointValues'

/**
 * The first number is that of the unit, 0 for main and 1 for annex, the third is the node and the
 * sixth is mod. So temperature(1, 4) gives generic_1-16-4-0-0-0-0-0-0-0-0-2532.
 */
const temperature = (host: number, node: number, mod = 0) =>
  `generic_${host}-16-${node}-0-0-${mod}-0-0-0-0-0-2532`
// The two units have their cases at the same nodes.
const [DAIRY_1, DAIRY_2] = [temperature(0, 4), temperature(0, 5)]
const [ICE_CREAM, FROZEN_FOOD] = [temperature(1, 4), temperature(1, 5)]
/**
 * Unit, node type and node come first in these ids, module and point last: SENSOR is point 1 of
 * module 1 at node 41 of unit 0. A meter's id has one number more, the id of the meter, because
 * two meters can share an address.
 */
const INPUT = 'misc_0-0-1-0-0-1-1'
const RELAY = 'misc_0-1-21-0-0-1-1'
const SENSOR = 'misc_0-2-41-0-0-1-1'
const OUTPUT = 'misc_0-3-61-0-0-1-1'
const METER = 'misc_0-6-1-0-0-0-0-1'

async function enter(record = twoUnitSite()) {
  const site = await logInToSite(record)
  const { url, user, units } = site
  const urlOf = (unit: UnitRecord) => getUnitUrl(url, unit)
  const networkOf = (unit: UnitRecord) => ({ addr: unit.unit_addr })
  // Both units are handed over whatever the ids are, so it is left to readDataPointValues to send
  // each id to its own unit.
  const read = (...ids: string[]) => readDataPointValues(units, urlOf, user, ids, true)
  return { ...site, urlOf, networkOf, read }
}

describe('values', () => {
  test('every kind is read with one command, from the unit that holds it', async () => {
    const { main, annex, read } = await enter()
    main.device('Plant room temp').value = 24.1
    main.device('Main incomer').value = 115.2

    // Nine ids are asked for and eight entries come back, since SENSOR is there twice. The entries
    // follow the unit and the kind of point, not the order of the ids: ICE_CREAM is asked for
    // first and comes last.
    expect(
      await read(ICE_CREAM, DAIRY_1, METER, RELAY, OUTPUT, SENSOR, INPUT, DAIRY_2, SENSOR),
    ).toMatchObject([
      { id: INPUT, deviceName: 'Cold room door', nodetype: '0' },
      { id: SENSOR, deviceName: 'Plant room temp', value: '24.1', _: '24.1 °C' },
      { id: OUTPUT, deviceName: 'Plant room fan' },
      { id: RELAY, deviceName: 'Door air curtain' },
      { id: METER, deviceName: 'Main incomer', value: '115.2', _: '115.2 kw' },
      { id: DAIRY_1, deviceName: 'Dairy 1', name: 'u17 Ther air', value: '9.1', _: '9.1 °C' },
      { id: DAIRY_2, deviceName: 'Dairy 2' },
      { id: ICE_CREAM, deviceName: 'Ice cream', value: '-15.2' },
    ])
    // Sorted, because the order in which the commands go out does not matter here. An attribute
    // that was not sent shows as "undefined".
    const sent = ({ log }: typeof main) =>
      log.map(({ action, attributes }) => `${action} ${attributes.session_update}`).sort()
    // In alphabetical order, to agree with the sorted log. Generic points take two of these
    // commands, read_generic for the names and read_val for the values.
    const kinds = ['generic', 'input', 'meter', 'relay', 'sensor', 'val', 'var_out']
    expect(sent(main)).toEqual(kinds.map((kind) => `read_${kind} no`))
    expect(sent(annex)).toEqual(['read_generic undefined', 'read_val undefined'])
  })

  test('ids of no known shape are not sent, and an offline point has no entry', async () => {
    const { main, read } = await enter()
    // The first two ids have one number too many for their kind. The empty log then proves that
    // they were dropped before sending, and not refused by the unit.
    expect(await read(`${SENSOR}-1`, `${METER}-1`, '')).toEqual([])
    expect(main.log).toEqual([])

    main.device('Dairy 1').offline = true
    // Of three ids only one gets an entry: Dairy 1 is offline, and no sensor answers at node 99. A
    // caller has to find entries by id and not by place.
    expect(await read(DAIRY_1, DAIRY_2, 'misc_0-2-99-0-0-1-1')).toMatchObject([{ id: DAIRY_2 }])
  })

  test.each([
    {
      when: 'module, point and value are missing',
      ids: ['misc_0-0-7-0-0-0-0'],
      answers: '<input node="7"/><input node="8" parval="1"/>',
      entries: [{ id: 'misc_0-0-7-0-0-0-0', value: '-' }, { id: undefined }],
    },
    {
      when: 'two meters share an address',
      ids: [METER, 'misc_0-6-1-0-0-0-0-2'],
      answers: '<meter id="2" node="1" kw="7"/><meter id="1" node="1" kw="3">3 kW</meter>',
      entries: [
        { id: 'misc_0-6-1-0-0-0-0-2', _: '7 kw' },
        { id: METER, _: '3 kW' },
      ],
    },
    {
      when: 'a field comes twice or with attributes',
      ids: [SENSOR],
      answers:
        '<sensor node="41" mod="1" point="1"><node>41</node><parval u="4">2</parval></sensor>',
      entries: [{ id: SENSOR, value: '2' }],
    },
  ])('answers find their ids when $when', async ({ ids, answers, entries }) => {
    const { main, read } = await enter()
    // The canned XML stands in for the unit's answer, so the cases can leave out, repeat or
    // reorder fields. Entries come in the order of the answers, and an answer that fits no id
    // still makes an entry, without an id.
    main.trouble({ reply: `<resp error="0">${answers}</resp>` })

    expect(await read(...ids)).toMatchObject(entries)
  })

  test("every label of the supermarket's stored views has a value, but the offline case", async () => {
    const { main, read } = await enter(stillSupermarket())
    // If the storage file is absent, the empty buffer is no zip archive and the test fails here.
    const entries = unzipSync(main.files.get(`user/${STORAGE_NAME}`) ?? Buffer.alloc(0))
    // The ids are picked out of the raw text of all unzipped entries, so the test need not know
    // how the views are nested.
    const ids = String(Buffer.concat(Object.values(entries))).match(/(?<="sourceId":")[^"]+/g) ?? []
    const values = await read(...ids)
    const names = values.map(({ deviceName }) => deviceName)

    // A point can have several labels but gets one entry, hence the set. The one entry less is
    // that of the offline Deli counter. Were no ids found, the expected length would be -1, so the
    // test cannot pass on an empty storage.
    expect(values).toHaveLength(new Set(ids).size - 1)
    expect(names).toEqual(expect.arrayContaining(['Ready meals', 'Stockroom temp', 'Offices']))
    expect(names).not.toContain('Deli counter')
  })

  test('two ids of one parameter both get its value', async () => {
    const { read } = await enter()
    // The two ids differ only in their sixth number. If entries were kept by parameter alone, one
    // id would push out the other and its label would stay empty.
    const ids = [DAIRY_1, temperature(0, 4, 1)]

    expect(await read(...ids)).toMatchObject(ids.map((id) => ({ id, value: '9.1' })))
  })

  test('values are asked for while the names are still awaited', async () => {
    const { main, read } = await enter()
    const answer = main.hold({ action: 'read_generic' })
    // Not awaited yet, since the answer with the names is held back. If read_val waited for the
    // names, the poll below would run out of time.
    const values = read(DAIRY_1)
    await expect.poll(() => main.commands('read_val')).toHaveLength(1)
    answer()
    expect(await values).toMatchObject([{ deviceName: 'Dairy 1', value: '9.1' }])
  })

  test('the names are read once for a login, and again after a failure', async () => {
    const { main, annex, read } = await enter()
    annex.trouble('http-500', { action: 'read_generic', times: 4 })
    // One unit that fails makes the whole read fail, although the main unit has answered.
    await expect(read(DAIRY_1, ICE_CREAM)).rejects.toThrow('1000')

    // The new name must not show yet: the names of the main unit were kept from the failed read,
    // and only those of the annex are read again. A new login number then makes the kept names
    // void.
    main.device('Dairy 1').name = 'Yoghurt'
    expect(await read(DAIRY_1, ICE_CREAM)).toMatchObject([
      { deviceName: 'Dairy 1' },
      { deviceName: 'Ice cream' },
    ])
    raiseLoginNumber()
    expect(await read(DAIRY_1)).toMatchObject([{ deviceName: 'Yoghurt' }])
  })
})

test("alarm and defrost are the point's own unit's, whose silence is a failure", async () => {
  const { main, annex, url, user, units, read } = await enter()
  main.raiseAlarm({ name: 'Door open', device: 'Cold room door' })
  const ids = [INPUT, DAIRY_2, ICE_CREAM, FROZEN_FOOD]
  // One reader serves all rounds of this test, because it remembers between them which details it
  // has read.
  const readAlarmMarks = createAlarmMarkReader()
  const readAlarms = () => Promise.all(units.map((unit) => readAlarmMarks([url, user, unit], true)))
  const namesOfAlarms = async () => {
    const alarms = findPointAlarms(ids, (await readAlarms()).flat())
    return ids.map((id) => alarms.get(id)?.name)
  }
  expect(await namesOfAlarms()).toEqual(['Door open', undefined, 'High temperature', undefined])
  const defrosts = await Promise.all(units.map((unit) => readDefrostMarks([url, user, unit], true)))
  const states = mergeDefrosts(await read(...ids), defrosts.flat())
  // DAIRY_2 and FROZEN_FOOD are both at node 5, each in its own unit. Only the first is
  // defrosting, so a merge by node alone would give 1 for both.
  expect(states.map(({ defrost }) => defrost)).toEqual([0, 1, 0, 0])

  const detailReads = annex.commands('alarm_detail_group').length
  main.raiseAlarm({ name: 'Too warm', device: 'Dairy 2' })
  expect(await namesOfAlarms()).toEqual(['Door open', 'Too warm', 'High temperature', undefined])
  // The new alarm is on the main unit. With nothing changed on the annex, its alarm details are
  // not asked for a second time.
  expect(annex.commands('alarm_detail_group')).toHaveLength(detailReads)

  annex.trouble('http-500', { times: Infinity })
  // A silent unit must not pass for one without alarms, so the error comes through and names the
  // unit.
  await expect(readAlarms()).rejects.toThrow('unit 1')
})

describe('lists', () => {
  test('points come by unit and node type, parameters only of the wanted nodes', async () => {
    const { units, user, urlOf, networkOf } = await enter(
      twoUnitSite({}, { sensors: [{ name: 'Yard' }] }),
    )
    // All points of one unit come before those of the next, and within a unit type 6 comes before
    // type 2, as in the wanted list. Type 16 adds nothing here.
    const points = await readIoPoints(units, user, urlOf, networkOf, ['6', '16', '2'])
    expect(points.map(({ id }) => id)).toEqual([
      METER,
      SENSOR,
      'misc_0-2-41-0-0-1-2',
      'misc_1-2-41-0-0-1-1',
    ])

    const parameters = await readGenericParameterPoints(units, user, urlOf, networkOf, ['5'])
    // The first parameter stands for its device. Node 5 exists in both units, so one device of
    // each is expected.
    const firsts = parameters.filter(({ paramIndex }) => paramIndex === 0)
    expect(firsts.map(({ id }) => id)).toEqual([DAIRY_2, FROZEN_FOOD])
  })

  test('two devices of one name each have their own ids, from one read', async () => {
    const { main, url, user } = await enter()
    main.device('Dairy 2').name = 'Dairy 1'
    const devices = await readGenericDevicePoints(url, user, { addr: '0' })

    expect(
      devices.filter(({ name }) => name === 'Dairy 1').map(({ id, items }) => [id, items[0]?.id]),
    ).toEqual([
      ['generic_4_3', DAIRY_1],
      ['generic_5_4', DAIRY_2],
    ])
    // Devices with the same filex share one read of their parameters, so there are as many
    // commands as different filex values.
    expect(main.commands('read_device_params')).toHaveLength(
      new Set(devices.map(({ filex }) => filex)).size,
    )
  })
})
