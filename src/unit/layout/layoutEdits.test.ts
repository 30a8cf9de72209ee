/*
 * Checks the edits of the layout steps: copying, remodelling, readdressing and deleting packs,
 * circuits and HVAC rows, and moving cases in the tree. Nearly all pack and circuit tests start
 * from one frozen plant, and compare the result as a tree drawn in a single line of text. An edit
 * takes rows and returns new ones, so tests chain edits by passing on what the last one returned.
 * Tree edits take and return the tree together with its rows, and the two must be handed on as a
 * pair.
 */
import { describe, expect, test } from 'vitest'
import { assignCaseToTree, canMoveCase, moveDescription, removeCaseFromTree } from './caseMoves'
import {
  changeCircuitModel,
  circuitListName,
  copyCircuits,
  isCircuitAddressLocked,
} from './circuits'
import { LayoutDeviceType } from './enumerations'
import {
  canAddHvacRow,
  changeHvacModel,
  copyHvacRows,
  isHvacAddressLocked,
  withHvacListName,
} from './hvacRows'
import { type DiscoveryTableRow, isCircuitRow } from './layoutRow'
import { buildCompressorControlTree, caseIdsUnder, keepOpenable, type Tree } from './layoutTree'
import {
  changePackAddress,
  changePackModel,
  copyPacks,
  isPackAddressLocked,
  isSuctionCountLocked,
  removePackFromLayout,
} from './packs'
import { changeRow, NEW_ROW, type Rows, validateAddress } from './rowEdits'
import { changeSuctionGroupCount } from './suctionGroups'

const { RACK, RACKSUCT, GEN_PACK, GEN_SUCT, CIRCUIT, GEN_CIRCUIT, HVAC, GEN_HVAC } =
  LayoutDeviceType

const TEXTS: Record<string, string> = { t402: 'SG', t479: 'Rack', t188: 'Pack', t511: 'I/O' }
/**
 * A key without a text stands for itself.
 */
const t = (key: string) => TEXTS[key] ?? key
/**
 * Wide enough to stop no edit; a test that is about a limit overrides it. With `gen_ofs_ct` 4,
 * positions 0 to 3 of a circuit model list are the unit's own I/O.
 */
const LIMITS = { max_rk: '12', max_sg: '40', max_octl: '300', gen_ofs_ct: '4' }
const PACK_MODELS = ['I/O', 'No compressor', 'PC1 100', 'PC2 200']

function row(
  deviceId: number,
  deviceType: LayoutDeviceType,
  name: string,
  fields: Partial<DiscoveryTableRow> = {},
): DiscoveryTableRow {
  const scanned = { type: '', model: '', address: '-', cfg: '1' }
  // Frozen, so an edit that writes to a row it was given throws instead of spoiling the next test.
  // The fields of the caller come last and win.
  return Object.freeze({ ...NEW_ROW, ...scanned, deviceId, deviceType, name, ...fields })
}

/**
 * Pack number 2 is left free on purpose: it shows whether an edit counts packs or looks at the
 * highest number. Milk and Milk 2 share address 11 and `dim2`, which makes them sections of one
 * case. New has no place, and holds the highest id.
 */
const PLANT: Rows = Object.freeze([
  row(1, RACK, 'Rack A', { rk: 1, sg: 1, num_sg: 2, max_sg: 5 }),
  row(2, RACKSUCT, 'SG AA', { rk: 1, sg: 1 }),
  row(3, GEN_CIRCUIT, 'Milk', { rk: 1, sg: 1, dim2: '1', dim3: '1', address: '11' }),
  row(4, GEN_CIRCUIT, 'Milk 2', { rk: 1, sg: 1, dim2: '1', dim3: '2', address: '11' }),
  row(5, GEN_CIRCUIT, 'Meat', { rk: 1, sg: 1, dim2: '2', dim3: '1', address: '12', device: '7' }),
  row(6, RACKSUCT, 'SG AB', { rk: 1, sg: 2 }),
  row(7, GEN_CIRCUIT, 'Ice', { rk: 1, sg: 2, dim2: '1', dim3: '1', address: '13' }),
  row(8, GEN_PACK, 'Roof', { rk: 3, sg: 3, num_sg: 1, max_sg: 2, address: '7', model: 'PC1' }),
  row(9, GEN_SUCT, 'SG MT', { rk: 3, sg: 3, address: '7' }),
  row(10, CIRCUIT, 'Flowers', { rk: 3, sg: 3, dim2: '1', dim3: '1' }),
  row(11, GEN_CIRCUIT, 'New', { address: '0', cfg: '0' }),
])

function named(name: string, rows = PLANT) {
  const found = rows.find((row) => row.name === name)
  // Without this, a misspelt name would only show up as a confusing failure further on. Of several
  // rows with one name, the first is returned.
  if (!found) throw new Error(`No row is named ${name}`)
  return found
}

function draw(tree: Tree): string {
  return tree.map(({ name, items }) => (items.length ? `${name}(${draw(items)})` : name)).join(', ')
}

/**
 * With no earlier tree to keep, the drawing depends on the rows alone.
 */
const drawRows = (rows: Rows) => draw(buildCompressorControlTree(rows, []).compressorControlData)
const RACK_A = 'Rack A(SG AA(Milk(Milk 2), Meat), SG AB(Ice))'

describe('packs', () => {
  test('a copy is numbered above the highest pack, and takes no case from it', () => {
    // Roof is pack 3 with suction group 3, so the copies become 4 and 5 in both counts. Each copy
    // adds a pack row and one suction row, hence the last two rows are both of pack 5.
    const rows = copyPacks(2, named('Roof'), PLANT, LIMITS, t)
    expect(drawRows(rows)).toBe(`${RACK_A}, Roof(SG MT(Flowers)), Pack 4(SG MT), Pack 5(SG MT)`)
    expect(rows.slice(-2)).toMatchObject([
      { rk: 5, sg: 5, address: '0', model: 'PC1', cfg: '0', max_sg: 2 },
      { rk: 5, sg: 5, address: '0', deviceType: GEN_SUCT },
    ])
  })

  // The plant has two packs and three suction groups. A limit of 3 packs leaves room for one copy,
  // although number 3 is already taken; a limit of 5 groups leaves room for two, since a copy
  // starts with one group even if its source has two.
  test.each([
    [{ max_rk: '3' }, 1],
    [{ max_sg: '5' }, 2],
    [{ max_sg: '3' }, 0],
  ])('copying stops at %o', (limit, copies) => {
    const rows = copyPacks(100, named('Rack A'), PLANT, { ...LIMITS, ...limit }, t)
    expect(rows.length - PLANT.length).toBe(2 * copies)
  })

  // Three groups are in use, two of them in Rack A. Asked for 5 where the unit takes 4 in all, the
  // rack gets one more and ends at 3. Roof stops at its own `max_sg` of 2, and does not go below
  // 1. With a single group left, Ice loses its place along with SG AB.
  test.each([
    ['Rack A', 4, '40', 'Rack A(SG AA(Milk(Milk 2), Meat), SG AB(Ice), SG AC, SG AD)', 4],
    ['Rack A', 5, '4', 'Rack A(SG AA(Milk(Milk 2), Meat), SG AB(Ice), SG AC)', 3],
    ['Rack A', 1, '40', 'Rack A(SG AA(Milk(Milk 2), Meat)),', 1],
    ['Roof', 3, '40', 'Roof(SG MT(Flowers), SG LT)', 2],
    ['Roof', 0, '40', 'Roof(SG MT(Flowers))', 1],
  ])('%s asked for %i suction groups, of %s in all', (name, count, max_sg, tree, num_sg) => {
    const rows = changeSuctionGroupCount(named(name), count, PLANT, { ...LIMITS, max_sg }, t)
    expect(drawRows(rows)).toContain(tree)
    expect(named(name, rows).num_sg).toBe(num_sg)
  })

  test('after a name of the user, further suction groups have names of their own', () => {
    // The new name is also that of a case, and has no letters to count on from; the third group
    // must become SG AC all the same.
    const rows = changeRow(PLANT, named('SG AA').deviceId, { name: 'Meat' })
    const changed = changeSuctionGroupCount(named('Rack A'), 3, rows, LIMITS, t)
    expect(drawRows(changed)).toContain('Meat(Milk(Milk 2), Meat), SG AB(Ice), SG AC')
  })

  test.each([
    [{ num_sg: 1 }, true],
    [{ num_sg: 0 }, false],
    [{ num_sg: 1, online: '1' }, false],
  ])('a controller with %o is locked to its suction groups: %s', (fields, isLocked) => {
    expect(isSuctionCountLocked({ ...named('Roof'), ...fields })).toBe(isLocked)
  })

  // Roof has `rk` 3, hence the third letter in Rack C and the 3 in Pack 3. The first change
  // crosses to another kind, so Flowers drops out of the tree; the last stays among controllers,
  // so address and case remain. `model_idx` is the position plus one, here 3 + 1.
  test.each([
    ['another kind starts anew', 0, 'Rack C(SG CA)', { address: '-', model: 'I/O', max_sg: 5 }],
    ['the shown model is no change', 2, 'Roof(SG MT(Flowers))', named('Roof')],
    ['its kind keeps groups', 3, 'Pack 3(SG MT(Flowers))', { address: '7', model_idx: 4 }],
  ])('model: %s', (_, position, tree, fields) => {
    const rows = changePackModel(PACK_MODELS, position, named('Roof'), PLANT, t)
    expect(drawRows(rows)).toBe(`${RACK_A}, ${tree}`)
    expect(rows.find(({ deviceId }) => deviceId === 8)).toMatchObject(fields)
  })

  test("a rack that was another kind for a while is sent as the unit's own I/O again", () => {
    const scanned = row(1, RACK, 'Rack A', { rk: 1, sg: 1, num_sg: 1, model: 'I/O' })
    // The first change may add suction rows, so only the pack itself is changed again, and the
    // other rows give nothing.
    const choose = (position: number, rows: Rows) =>
      rows.flatMap((pack) =>
        pack.deviceId === 1 ? changePackModel(PACK_MODELS, position, pack, rows, t) : [],
      )
    for (const other of [1, 2]) {
      const [back] = choose(0, choose(other, [scanned]))
      expect(back).toMatchObject({ deviceType: RACK, model_idx: 0, file: '' })
    }
  })

  test('a rack keeps its name when the unit has another word for its kind', () => {
    const rows = changeRow(PLANT, named('Rack A').deviceId, { name: 'Chilled' })
    // The list holds only a foreign word for the rack's kind, so the choice must be recognised by
    // position and not by text.
    expect(changePackModel(['E/A'], 0, named('Chilled', rows), rows, t)).toEqual(rows)
  })

  test('suction groups follow their controller to a new address', () => {
    // Pack and suction group both carry address 7. If only the pack went to 9, they would no
    // longer agree.
    expect(drawRows(changePackAddress(named('Roof'), '9', PLANT))).toBe(drawRows(PLANT))
  })

  test('deleting frees the cases and numbers the other packs anew', () => {
    const rows = removePackFromLayout(named('Rack A'), PLANT)
    expect(drawRows(rows)).toBe('Roof(SG MT(Flowers))')
    // Roof moves down from 3 to 1 to close the gap. The freed cases get `rk` 0 here, whereas
    // taking a case out of the tree gives 255.
    expect(named('Roof', rows)).toMatchObject({ rk: 1, dim1: '1' })
    expect(named('Ice', rows)).toMatchObject({ rk: 0, sg: 255, cfg: '0' })

    // With both packs gone, just the circuits are left, suction rows included in the deletion. The
    // names are sorted because their order does not matter.
    const left = removePackFromLayout(named('Roof', rows), rows)
    expect(left.map(({ name }) => name).sort()).toEqual(
      PLANT.filter(isCircuitRow)
        .map(({ name }) => name)
        .sort(),
    )
  })
})

test("a controller in place of the unit's own I/O needs an address, though that was online", () => {
  const online = (kind: LayoutDeviceType) => row(1, kind, 'Own', { online: '1', rk: 1 })
  const [pack] = changePackModel(PACK_MODELS, 2, online(RACK), [online(RACK)], t)
  const circuit = changeCircuitModel(online(CIRCUIT), 1, ['I/O', 'CC1 1'], { gen_ofs_ct: '1' }, t)
  const hvac = changeHvacModel(online(HVAC), 1, ['AHU', 'AC1 1'], 1, t)

  // If no pack came back, this would be undefined and fail too.
  expect(pack && isPackAddressLocked(pack)).toBe(false)
  expect(isCircuitAddressLocked(circuit)).toBe(false)
  expect(isHvacAddressLocked(['AHU', 'AC1 1'], hvac, 1)).toBe(false)
})

// 251 is above the highest address, 250. Roof holds 7, while 12 is the case's own address and so
// no clash. 0 means not set yet, which several devices may share.
test.each([
  ['251', 't3520'],
  ['250', ''],
  ['7', 't517'],
  ['12', ''],
  ['0', ''],
])('the address %s for a case at 12 gives "%s"', (address, refusal) => {
  expect(validateAddress(address, named('Meat').deviceId, PLANT, 250)).toBe(refusal)
})

describe('circuits', () => {
  // The order sets traps: CC10 stands before CC1, so a search for text that merely contains CC1
  // would stop too early, and the hyphen in the last entry would match a model of '-'.
  const MODELS = ['Case', 'I/O', 'Subcooler', 'Monitoring', 'CC10 080', 'CC1 080', 'RZ-CC 1']

  test.each([
    [{ subcool: '0', is_monitor: '0' }, 'I/O'],
    [{ subcool: '1' }, 'Subcooler'],
    [{ subcool: '0', is_monitor: '1' }, 'Monitoring'],
    [{ model: 'Case' }, 'Case'],
    [{ deviceType: GEN_CIRCUIT, model: 'CC1', code: '080' }, 'CC1 080'],
    [{ deviceType: GEN_CIRCUIT, model: '-', code: '-' }, undefined],
  ])('%o shows %s', (fields, entry) => {
    expect(circuitListName({ ...named('Flowers'), ...fields }, MODELS)).toBe(entry)
  })

  // Own I/O that becomes a controller gets address 0, to be set by the user. Between controllers
  // the address stays but `device` is emptied, as it belonged to the old model. Back on own I/O
  // there is no address, and the flags follow the entry.
  test.each([
    ['Flowers', 5, { deviceType: GEN_CIRCUIT, address: '0', model: 'CC1', model_idx: 6 }],
    ['Meat', 4, { address: '12', code: '080', device: '' }],
    ['Meat', 2, { deviceType: CIRCUIT, address: '-', subcool: '1', is_monitor: '0' }],
  ])('%s given entry %i', (name, position, fields) => {
    expect(changeCircuitModel(named(name), position, MODELS, LIMITS, t)).toMatchObject(fields)
  })

  // Six circuits exist, so a limit of 8 admits two of the nine copies asked for. Their ids follow
  // 11, the highest in the plant. The list is then full, and one more copy changes nothing.
  test('copies count on from the source, without place or address, up to the limit', () => {
    const rows = copyCircuits(9, named('Meat'), PLANT, { max_octl: '8' }, t)
    expect(rows.slice(PLANT.length)).toMatchObject([
      { deviceId: 12, name: 'Meat 3', address: '0', rk: 255, cfg: '0' },
      { deviceId: 13, name: 'Meat 4' },
    ])
    expect(copyCircuits(1, named('Flowers'), rows, { max_octl: '8' }, t)).toEqual(rows)
  })

  test("a copy's name is no longer than the unit takes, and keeps its number", () => {
    const source = { ...named('Meat'), name: 'Fish counter by door' }
    const nameUnder = (limits: object) =>
      copyCircuits(1, source, PLANT, { ...LIMITS, ...limits }, t).at(-1)?.name
    // The space and the number take 2 of the 20 characters, so the source's name is cut to 18.
    // Without a limit it stays whole.
    expect(nameUnder({ max_name: '20' })).toBe('Fish counter by do 3')
    expect(nameUnder({})).toBe('Fish counter by door 3')
  })
})

describe('the tree', () => {
  // Built once and shared by the tests below, which must use these rows with this tree.
  const { compressorControlData: tree, discoveryTableData: rows } = buildCompressorControlTree(
    PLANT,
    [],
  )
  // Ids are looked up in the original plant, so they still work after a test has renamed or
  // deleted the row.
  const id = (name: string) => named(name).deviceId

  // Milk goes behind Ice, and Milk 2, left without its first section, becomes a case of its own
  // behind Meat. Dropped on a case, New becomes its third section. A section, the case itself and
  // a pack are no valid targets, so the last three leave Ice where it was.
  test.each([
    ['Milk', 'SG AB', 'SG AA(Meat, Milk 2), SG AB(Ice, Milk)', { sg: 2, dim2: '2', dim3: '1' }],
    ['New', 'Milk', 'SG AA(Milk(Milk 2, New), Meat)', { sg: 1, dim2: '1', dim3: '3' }],
    ['Ice', 'Milk 2', RACK_A, { sg: 2 }],
    ['Ice', 'Ice', RACK_A, { sg: 2 }],
    ['Ice', 'Roof', RACK_A, { sg: 2 }],
  ])('%s assigned to %s', (name, target, drawn, place) => {
    const moved = assignCaseToTree(tree, named(name, rows), id(target), rows)
    expect(draw(moved.compressorControlData)).toContain(drawn)
    expect(named(name, moved.discoveryTableData)).toMatchObject({ assigned: true, ...place })
  })

  // In the reversed list SG AB comes before SG AA, so cutting groups by list order would remove
  // the wrong one. Copying a pack and deleting the copy must also lead back to the same tree.
  test('is the same in whatever order the unit lists its devices', () => {
    const backwards = buildCompressorControlTree(PLANT.toReversed(), [])
    expect(draw(backwards.compressorControlData)).toBe(draw(tree))
    const more = copyPacks(1, named('Roof'), PLANT.toReversed(), LIMITS, t)
    expect(drawRows(removePackFromLayout(named('Pack 4', more), more))).toBe(draw(tree))
    const fewer = changeSuctionGroupCount(named('Rack A'), 1, PLANT.toReversed(), LIMITS, t)
    expect(drawRows(fewer)).toContain('Rack A(SG AA(Milk(Milk 2), Meat)),')
  })

  test('a freed case has no place, and those that stay move up', () => {
    const { discoveryTableData: left } = removeCaseFromTree(tree, named('Milk', rows), rows)
    expect(named('Milk', left)).toMatchObject({ assigned: false, rk: 255, sg: 255, dim2: '0' })
    // Meat moves up to 1, and Milk 2 follows as case 2 with itself as first section.
    expect(named('Milk 2', left)).toMatchObject({ dim2: '2', dim3: '1' })
  })

  test.each([
    ['Flowers', 'SG AA', false],
    ['Meat', 'SG MT', true],
    ['Meat', 'Flowers', false],
    ['New', 'Flowers', true],
  ])('may %s move to %s: %s', (name, target, isAllowed) => {
    // The target comes before the case that moves, the reverse of `moveDescription`.
    expect(canMoveCase(rows, id(target), tree, id(name))).toBe(isAllowed)
  })

  test('what a selection covers, what a move is called, and what stays open', () => {
    const covered = ['Rack A', 'SG AA', 'Milk', 'Meat', 'Milk 2'].map((name) =>
      caseIdsUnder(tree, id(name)),
    )
    // A case with sections counts itself along with them, but a case without any gives an empty
    // list.
    expect(covered).toEqual([[3, 4, 5, 7], [3, 4, 5], [3, 4], [], []])
    // The source is named by what holds it, the target by its own full path.
    expect(moveDescription(id('Milk 2'), id('Ice'), tree)).toEqual({
      fromDeviceGroup: 'Rack A->SG AA->Milk',
      toDeviceGroup: 'Rack A->SG AB->Ice',
    })
    // Meat has nothing to open, and SG MT lies under Roof, which is not among the open ones.
    expect(keepOpenable(['Rack A', 'SG AA', 'Meat', 'SG MT'].map(id), tree)).toEqual([1, 2])
  })

  test('a kept tree follows renamed, added and deleted rows, and keeps its order', () => {
    const moved = assignCaseToTree(tree, named('Meat', rows), id('SG AB'), rows)
    let edited = changeRow(moved.discoveryTableData, id('Ice'), { name: 'Gelato' })
    edited = changeSuctionGroupCount(named('Rack A'), 3, edited, LIMITS, t)
    edited = removePackFromLayout(named('Roof'), edited).filter(({ name }) => name !== 'Milk')

    // The earlier tree is passed in, so Meat keeps its place behind Ice, now Gelato. Milk 2 moves
    // up in place of Milk, and Flowers has lost its pack.
    const kept = buildCompressorControlTree(edited, moved.compressorControlData)
    expect(draw(kept.compressorControlData)).toBe(
      'Rack A(SG AA(Milk 2), SG AB(Gelato, Meat), SG AC)',
    )
    expect(named('Flowers', kept.discoveryTableData).assigned).toBe(false)
  })

  test('a new row does not inherit the place of a deleted one whose id it got', () => {
    const placed = assignCaseToTree(tree, named('New', rows), id('SG AB'), rows)
    const without = placed.discoveryTableData.filter(({ name }) => name !== 'New')
    const edited = copyCircuits(1, named('Ice', without), without, LIMITS, t)
    // The copy gets the highest remaining id plus one, 10 + 1, just the id that the earlier tree
    // still has under SG AB.
    expect(edited.at(-1)?.deviceId).toBe(id('New'))

    const kept = buildCompressorControlTree(edited, placed.compressorControlData)
    expect(draw(kept.compressorControlData)).toContain(RACK_A)
  })
})

describe('HVAC rows', () => {
  const MODELS = ['AHU', 'RTU', 'AC1 100', 'AC1 200']
  const controller = row(1, GEN_HVAC, 'Shop', { address: '5', model: 'AC1', dim1: '2' })
  const own = row(2, HVAC, 'Office', { model: 'AHU' })

  test('a chosen model is not taken for its namesake, and brings an address to set', () => {
    expect(isHvacAddressLocked(MODELS, withHvacListName(own, MODELS), 2)).toBe(true)
    // Both controller entries begin with AC1. Looking the model up again would find AC1 100 first,
    // so the chosen `listname` has to survive the second call.
    const chosen = withHvacListName(changeHvacModel(own, 3, MODELS, 2, t), MODELS)
    expect(chosen).toMatchObject({ deviceType: GEN_HVAC, listname: 'AC1 200', address: '0' })
    expect(isHvacAddressLocked(MODELS, chosen, 2)).toBe(false)
  })

  test('a controller whose scan names no model is sent with none', () => {
    const unknown = { ...controller, model: '-', device: undefined }
    // The added entry contains a hyphen, so a plain text search for the model '-' would wrongly
    // find it.
    expect(withHvacListName(unknown, [...MODELS, 'RZ-RT40 1']).listname).toBeUndefined()
  })

  test("a copy's name is no longer than the unit takes", () => {
    const source = { ...own, name: 'Stockroom heater' }
    const copy = copyHvacRows(1, source, [], { max_ah: 2, max_name: '16' }, t)
    // The name already fills all 16 characters; it gives up two for the space and the number.
    expect(copy).toMatchObject([{ name: 'Stockroom heat 0' }])
  })

  // One controller exists under a limit of 2, so one copy fits, numbered from `dim1` 2. Copies of
  // own I/O never raise that count, so all three are made.
  test.each([
    [controller, ['Shop 2']],
    [own, ['Office 0', 'Office 1', 'Office 2']],
  ])('only controllers use up the limit', (source, names) => {
    const rows = copyHvacRows(3, source, [controller, own], { max_ah: 2 }, t)
    expect(rows.slice(2).map(({ name }) => name)).toEqual(names)
  })

  // The row without an address takes one off the limit: 2 rows fit 3 - 1, but not 2 - 1.
  test.each([
    [3, true],
    [2, false],
    [0, false],
  ])('two rows, one without an address, under a limit of %d: room is %s', (max_ah, hasRoom) => {
    expect(canAddHvacRow([controller, own], { max_ah })).toBe(hasRoom)
  })
})
