/*
 * Runs the list, value and data point reads against simulated sites and checks both the results
 * and the commands that reached each unit. A test logs in, may set a troubled reply on a unit, and
 * then reads; the unit's log shows what was sent and how often. Three groups follow the layers:
 * whole device lists, values of a single device, and the data points with their stored ids. Where
 * commands are compared in sequence, the reads are awaited one by one.
 */
import { describe, expect, test } from 'vitest'
import { flattenItems } from '@/lib/trees'
import { bareRackSite, twoUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { DEVICE_COUNTERS } from '../site/unitRecord'
import { raiseLoginNumber } from '../wire/loginNumber'
import { XmlAction } from '../wire/vocabulary'
import { fetchDevicesByCombo } from './comboLists'
import { readIoDeviceParams } from './dataPoints'
import {
  fetchDevicesByType,
  fetchDevicesByTypes,
  HISTORY_CONTEXT,
  readMiscDevices,
} from './deviceLists'
import type { DeviceRecord } from './deviceRecord'
import { groupDevicesByType } from './deviceTrees'
import { DEVICE_TYPE_NAMES, getDeviceTypesPresent } from './deviceTypes'
import { readCsDeviceValue, readDeviceParameterValues, readParameterInfo } from './deviceValues'
import { ComboCode } from './enumerations'

/**
 * One string lets an expectation check the members and their order at once.
 */
const names = (devices: DeviceRecord[]) => devices.map(({ name }) => name).join(', ')

describe('device lists', () => {
  test('every kind is read from the units that have it, and grouped', async () => {
    const { main, annex, url, user, units } = await logInToSite(twoUnitSite())
    const trees = []
    // The kinds are read one after another, so the main unit's log follows `DEVICE_TYPE_NAMES`.
    // Reads in parallel would leave the order of the commands open.
    for (const kind of DEVICE_TYPE_NAMES) {
      trees.push(groupDevicesByType(kind, await fetchDevicesByType([url, kind, user, units, true])))
    }

    // Flattening puts a parent before its members, so Rack A comes ahead of Condenser A, and the
    // annex's Rack B follows the whole of Rack A.
    expect(trees.map((tree) => names(flattenItems(tree)))).toEqual([
      'Rack A, Condenser A, Suction MT, Dairy 1, Dairy 2, Fresh meat, Rack B, Condenser B, Suction LT, Ice cream, Frozen food',
      'Sales floor RTU',
      'Sales floor, Aisles, Checkouts',
      'Main incomer',
      'Relays, Door air curtain, Sensors, Plant room temp, Outdoor temp, Inputs, Cold room door, Variable outputs, Plant room fan',
    ])
    // The second tree is the HVAC one. Its ambient value stands on the reply and must have been
    // copied to the device.
    expect(trees[1]?.[0]?.ambient).toContain('°C')
    // The HVAC read carries no index, and the two `read_misc` commands differ by index alone: 1
    // for the meters, 0 for the miscellaneous devices.
    expect(commandsOf(main)).toEqual(
      [
        'read_devices index=0',
        'read_hvac',
        'read_lighting index=0',
        'read_misc index=1',
        'read_misc index=0',
      ].map((read) => `lang=eng quillary_only=1 version=C action=${read} session_update=no`),
    )
    // Only the selected unit is told that a read is a poll.
    expect(commandsOf(annex)).toEqual([
      'lang=eng quillary_only=1 version=C action=read_devices index=0',
    ])
  })

  test('several kinds are read together, each as its own tree', async () => {
    const { url, user, units } = await logInToSite(twoUnitSite())
    const { lights, meter } = await fetchDevicesByTypes(url, ['lights', 'meter'], user, units)
    expect([lights, meter].map((tree) => names(tree))).toEqual(['Sales floor', 'Main incomer'])
  })

  test('a rack without a suction group takes no cases from the next', async () => {
    const { url, user, units } = await logInToSite(bareRackSite())
    const tree = groupDevicesByType(
      'refrig',
      await fetchDevicesByType([url, 'refrig', user, units]),
    )
    // Each root stands for a rack, and its members are compared apart from it. The first rack must
    // keep just its condenser, although the cases of the second follow in the same flat list.
    expect(tree.map(({ items = [] }) => names(flattenItems(items)))).toEqual([
      'New condenser',
      'Condenser A, Suction MT, Dairy 1, Dairy 2, Fresh meat',
    ])
  })

  test('a unit without devices adds nothing, a failed one fails the read', async () => {
    const { main, annex, url, user, units } = await logInToSite(twoUnitSite())
    // An empty `device` element must give no record at all. The list then starts with Rack B of
    // the annex, not with a nameless device of the main unit.
    main.trouble({ reply: '<resp error="0"><device/></resp>' }, { times: 1 })
    expect(names(await fetchDevicesByType([url, 'refrig', user, units]))).toMatch(/^Rack B/)

    // The main unit can answer again, yet the read rejects: a partial list would look like a site
    // that lost its devices.
    annex.trouble('http-500')
    await expect(fetchDevicesByType([url, 'refrig', user, units])).rejects.toThrow()
  })

  test('a unit is asked for every kind that it makes the screens offer', async () => {
    const { main, url, user, mainUnit } = await logInToSite(twoUnitSite())
    // With all counters at 0, each pass raises a single one to 1, so the kinds offered depend on
    // that counter. The spread order matters: the zeros replace the unit's real counters, and the
    // raised one comes last.
    const none = Object.fromEntries(DEVICE_COUNTERS.map((name) => [name, '0']))
    for (const counter of DEVICE_COUNTERS) {
      const units = [{ ...mainUnit, ...none, [counter]: '1' }]
      const kinds = getDeviceTypesPresent(units)
      // Emptied for each counter, as the length below must count the reads of this pass alone.
      main.log.length = 0
      for (const kind of kinds) await fetchDevicesByType([url, kind, user, units])
      // One command per offered kind. A shorter log means that a screen is offered for a kind
      // which the unit filter then skips. The counter is the message, so a failure names it.
      expect(main.log, counter).toHaveLength(kinds.length)
    }
  })

  test('meters are no miscellaneous devices', async () => {
    const { main, url, user, units } = await logInToSite(twoUnitSite())
    // The first device has the `stype` of a meter and is dropped; the second has none and must
    // pass the filter.
    main.trouble({ reply: '<resp error="0"><device name="a" stype="7"/><device name="b"/></resp>' })
    expect(names(await fetchDevicesByType([url, 'misc', user, units]))).toBe('b')
  })

  test('for the history, the point lists that can be read are added', async () => {
    const { main, url, user, mainUnit } = await logInToSite(twoUnitSite())
    // Just the miscellaneous list fails here, so what remains comes from the four point lists.
    main.trouble('http-500', { action: 'read_misc' })
    const { device } = await readMiscDevices(url, mainUnit, user, 0, false, HISTORY_CONTEXT)
    // The order is that of the point kinds: input, relay, the two sensors, then the variable
    // output.
    expect(names(device)).toBe(
      'Cold room door, Door air curtain, Plant room temp, Outdoor temp, Plant room fan',
    )
  })

  test('each combo offers its own devices', async () => {
    const { url, user, mainUnit } = await logInToSite(twoUnitSite())
    const read = (combo: ComboCode) => fetchDevicesByCombo([url, mainUnit, combo, undefined, user])
    // An empty string stands for a combo that must give an empty list without failing.
    const offers: [ComboCode, string][] = [
      [ComboCode.COMBO_COND, 'Condenser A'],
      [ComboCode.COMBO_RACK, 'Rack A'],
      [ComboCode.COMBO_SUCTION, 'Suction MT'],
      [ComboCode.COMBO_EVAPS, 'Dairy 1, Dairy 2, Fresh meat'],
      [ComboCode.COMBO_GENERIC, 'Dairy 1, Dairy 2, Fresh meat, Sales floor RTU'],
      [ComboCode.COMBO_ENERGY, 'Main incomer'],
      [ComboCode.COMBO_OI, 'Cold room door'],
      [ComboCode.COMBO_WBX, ''],
      [ComboCode.COMBO_MISC, ''],
    ]
    for (const [combo, offered] of offers) expect(names(await read(combo)), combo).toBe(offered)

    // The indexes count from 0 in list order. Lights carry theirs under a separate name,
    // `comboindex_light`.
    expect(await read(ComboCode.COMBO_MIS_SI)).toMatchObject([{ comboindex: 0 }, { comboindex: 1 }])
    expect(await read(ComboCode.COMBO_LIGHTS)).toMatchObject([{ comboindex_light: 0 }])
    // The last entry shows that `arg1` is kept as text.
    expect((await read(ComboCode.COMBO_SENS)).at(-1)).toMatchObject({
      name: 'Level 10',
      arg1: '10',
    })
  })
})

describe('values', () => {
  test("a device's state comes from its own unit", async () => {
    const { main, url, user, units } = await logInToSite(twoUnitSite())
    const devices = await fetchDevicesByType([url, 'refrig', user, units])
    const iceCream = devices.find(({ name }) => name === 'Ice cream') ?? {}

    expect((await readCsDeviceValue(url, units, iceCream, user))?.value).toContain('-15.2')
    // Ice cream belongs to the annex, so the main unit must not have been asked for the value.
    expect(main.commands('read_cs_device_value')).toEqual([])
    // No unit of the site has host 7. The read must reject and name the host, not fall back to
    // another unit.
    await expect(readCsDeviceValue(url, units, { host: '7' }, user)).rejects.toThrow(
      'No units found for the device host: 7',
    )
  })

  test('parameters are read by code and by tag, those by code first', async () => {
    const { main, url, user, units } = await logInToSite(twoUnitSite())
    const devices = await fetchDevicesByType([url, 'refrig', user, units])
    // Clearing `device_id` after the spread makes the read work without an id from the list.
    const dairy = { ...devices.find(({ name }) => name === 'Dairy 1'), device_id: undefined }
    const values = await readDeviceParameterValues(url, dairy, user)
    const tagged = values.map(({ tag }) => Boolean(tag))

    // The values take two requests, one for the parameters read by code and one for those read by
    // tag.
    expect(main.commands('read_val')).toHaveLength(2)
    // `toSorted` compares booleans as text, and "false" sorts before "true". The list equals its
    // sorted copy just when the values without a tag, those read by code, all come first.
    expect(tagged).toEqual(tagged.toSorted())
    expect(values.filter(({ error, value }) => error || !value)).toEqual([])
  })

  test('a value or a name without attributes is kept, not taken apart into letters', async () => {
    const { main, url, user } = await logInToSite(twoUnitSite())
    // One reply carries a catalogue, a value and a parameter name, so the same text can answer the
    // different reads of this test. None of the bare texts has attributes, which is the case where
    // spreading a plain string would yield its single letters.
    const children = '<parms><parm tag="Tc"/></parms><val>31</val><params><name>Air</name></params>'
    main.trouble({ reply: `<resp error="0">${children}</resp>` }, { times: 3 })

    // The text is kept under `_` and offered as `value` as well.
    expect(await readDeviceParameterValues(url, { device_id: 'x' }, user)).toEqual([
      { _: '31', value: '31' },
    ])
    expect(
      await readIoDeviceParams(url, user, XmlAction.READ_GENERIC, { addr: '0' }, { filex: '0' }),
    ).toMatchObject([{ name: 'Air' }])
  })

  test("a meter's catalogue is found by its name; without any id there is none", async () => {
    const { main, url, user } = await logInToSite(twoUnitSite())
    const read = (device: DeviceRecord) => readParameterInfo(url, user, undefined, device)

    // Without an id and with a type other than a meter there is nothing to look up, so null comes
    // back before any command is sent. The log below, with a single `read_meters`, proves it.
    expect(await read({ type: 'EVAP' })).toBeNull()
    // A meter is looked up by name in the list of meters; an unknown name ends in null after that
    // one command.
    expect(await read({ type: 'METER', name: 'Unknown' })).toBeNull()
    expect(main.log.map(({ action }) => action)).toEqual(['read_meters'])
    expect((await read({ type: 'METER', name: 'Main incomer' }))?.parms).toBeDefined()
    await expect(readDeviceParameterValues(url, {}, user)).rejects.toThrow('no parameter catalogue')
  })
})

describe('data points', () => {
  // `filex` 0 addresses the description as node 1000, that is 1000 plus 0, while `node` 5 goes
  // into the id.
  const GENERIC = { nodetype: '16', node: '5', mod: '1', point: '2', filex: '0' }

  // The ids are spelled out in full because stored views refer to them: a changed format would
  // leave those views without their points. Attributes that an entry lacks are written as 0, as in
  // the relay's id, where node 3 and point 2 have zeros between them. The generic id ends with the
  // entry's `cid` and `vid`, 10 and 20.
  test.each([
    [XmlAction.READ_RELAYS, '<relay node="3" point="2"/>', 'misc_1-1-3-0-0-0-2'],
    [XmlAction.READ_METERS, '<meter node="3" mod="1" id="4"/>', 'misc_1-6-3-0-0-1-0-4'],
    [
      XmlAction.READ_GENERIC,
      '<params><name cid="10" vid="20">Air</name></params>',
      'generic_1-16-5-0-0-1-0-0-0-2-10-20',
    ],
  ])('%s gives the ids that views store', async (action, entry, id) => {
    const { main, url, user } = await logInToSite(twoUnitSite())
    main.trouble({ reply: `<resp error="0">${entry}</resp>` })
    // `GENERIC` is passed in each case, but an I/O action returns its own list before the device
    // is looked at.
    expect(await readIoDeviceParams(url, user, action, { addr: '1' }, GENERIC)).toMatchObject([
      { id },
    ])
  })

  test('a description is tried four times, then shared until the next login', async () => {
    const { main, url, user } = await logInToSite(twoUnitSite())
    const read = () => readIoDeviceParams(url, user, XmlAction.READ_GENERIC, { addr: '0' }, GENERIC)

    // Four failures use up the first attempt and the three retries. Each retry sends a new command
    // because a rejected answer is removed from the shared map; otherwise the retries would get
    // the same failure back.
    main.trouble('http-500', { times: 4 })
    await expect(read()).rejects.toThrow('1000')
    // Two reads at once share one request, as the map holds the promise itself and not just the
    // finished answer.
    await Promise.all([read(), read()])
    await read()
    // Four failed commands and one successful one. The three later reads add just that one between
    // them.
    expect(main.log).toHaveLength(5)

    // A new login number starts an empty map, so the same description is requested again as the
    // sixth command.
    raiseLoginNumber()
    await read()
    expect(main.log).toHaveLength(6)
  })
})
