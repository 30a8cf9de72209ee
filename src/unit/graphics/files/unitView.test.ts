/*
 * Runs the graphics file code against a simulated site, from reading a view file through matching
 * and drawing its points to writing them back. Most tests start from openSite, which logs in and
 * gives the simulated units along with the lookups that the conversion needs; openView then takes
 * one file through read, conversion and drawing. Round trips compare pictures by their bytes and
 * points without regard to order. The failure tests first give a simulated unit some trouble, then
 * check whether it surfaces as an error, a result or an incomplete tree.
 */
import { expect, test, vi } from 'vitest'
import type { SiteRecord } from '../../../../simulator/records'
import { olderSite, oneUnitSite } from '../../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../../simulator/sites/supermarket'
import { logInToSite } from '../../../../testing/logInToSite'
import { getUnitFileBase64 } from '../../files/unitFiles'
import { setSelectedUnit } from '../../site/storedUnits'
import type { UnitRecord } from '../../site/unitRecord'
import { XmlErrorCode } from '../../wire/errorCodes'
import { isSessionLost } from '../../wire/xmlError'
import {
  parseFlpFile,
  parseLocalVz2File,
  writeFlpDataPoints,
  writeLocalVz2DataPoints,
} from '../formats/containers'
import type { ProjectDataPoint } from '../formats/projectDataPoint'
import { buildVizFile, parseVizFile, splitVizPicture } from '../formats/viz'
import { drawingToNodes } from '../nodes/buildNodes'
import { listLeaves, readUnitBranch } from '../points/parameterTree'
import { buildGraphModelFromDataPoints, parseFlpFilesToViews } from '../points/pointDrawings'
import { dataPointsToLocalRules, localDataPointsToRules } from '../points/pointRules'
import {
  rulesToLocalDataPoints,
  rulesToLocalFileDataPoints,
  rulesToUnitDataPoints,
} from '../points/rulePoints'
import { readUnitFileChunked, uploadUnitFileBase64 } from './graphicFiles'
import { openLocalGraphic } from './localGraphic'
import { readSecurityLevel } from './securityLevel'
import { convertUnitViewFile } from './unitView'
import { readUnitViewNames, toUnitViewEntries } from './unitViewList'

/**
 * Gives the key back, so expected messages such as "t3198" can be compared as keys.
 */
const t = (key: string) => key
const base64Of = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64')

async function openSite(record: SiteRecord = stillSupermarket()) {
  const site = await logInToSite(record)
  const { main, annex, url, user, units } = site
  // Units are told apart by identity: a copy of the first record would get the address of the
  // annex.
  const urlOf = (unit: UnitRecord) => (unit === units[0] ? main : annex).url
  const networkOf = (unit: UnitRecord) => ({ addr: unit.unit_addr })
  // In the parameter order that convertUnitViewFile and buildGraphModelFromDataPoints share, so it
  // can be spread into both. parseFlpFilesToViews takes the files in between and needs the values
  // one by one.
  const reach = [units, user, urlOf, networkOf] as const
  async function openView(name: string) {
    const [view] = await convertUnitViewFile(await readUnitFileChunked([user, url, name]), ...reach)
    const rules = view.rules.getRules()
    // The nodes come from the XML that the view keeps, so the drawing is checked after its
    // formatting too.
    return { view, rules, nodes: drawingToNodes(view.xml, rules, true, t) }
  }
  return { ...site, urlOf, networkOf, reach, openView }
}

/** In an order of their own: a save puts the generic points first and the unmatched last. */
const sorted = (points: ProjectDataPoint[]) =>
  points.map((point) => JSON.stringify({ ...point, iSize: Number(point.iSize) })).sort()

test('the unit lists its view files, and tells its security level', async () => {
  const { url, user, mainUnit } = await openSite()
  const entries = toUnitViewEntries(await readUnitViewNames(url, user))

  // The sort works on the mapped copy; the entries keep the order of the listing, which the next
  // check relies on.
  expect(entries.map(({ name }) => name).sort()).toEqual(['plant_flp.flp', 'sitefp1.flp'])
  // The id ends in the place counted from one, so the second entry ends in "-2".
  expect(entries[1]).toMatchObject({ id: `${entries[1]?.name}-2`, source: 'System Manager' })
  expect(await readSecurityLevel(url, mainUnit, user)).toMatch(/^[012]$/)
})

test('a view file becomes a view with a rule for every point that a unit knows', async () => {
  const { openView } = await openSite()
  const { view, rules, nodes } = await openView('sitefp1.flp')

  // One file gives one view, so the conversion sets the ending "-1" whatever place the file has in
  // the listing.
  expect(view).toMatchObject({ id: 'sitefp1.flp-1', sortIndex: '0', source: 'System Manager' })
  // Keeps only the start of each source id, such as "misc_0-2". An id of another shape would put
  // undefined into the set and fail the comparison.
  const kinds = rules.map(({ dataSource }) => dataSource.sourceId.match(/^\w+_\d+-\d+/)?.[0])
  expect(new Set(kinds)).toEqual(
    new Set([
      'generic_0-16',
      'misc_0-0',
      'misc_0-1',
      'misc_0-2',
      'misc_0-3',
      'misc_0-6',
      'misc_1-2',
    ]),
  )
  // The background picture is the first node; the labels follow it.
  const [picture, ...labels] = nodes
  expect(picture?.data.isBackgroundImage).toBe(true)
  expect(labels.map(({ data }) => data.label)).toContain('Stockroom temp')
  // Points without a match are still drawn, as "N/A", and their cell ids tie the labels to
  // view.unmatched in the same order.
  expect(labels.filter(({ data }) => data.label === 'N/A').map(({ id }) => id)).toEqual(
    view.unmatched.map(({ cellId }) => cellId),
  )
  // Twelve rules and one leftover point: a save has to bring together both lists to keep all
  // thirteen.
  expect([rules.length, view.unmatched.length]).toEqual([12, 1])

  // The "_flp" in this name sends the file through the other parser, parseUnitViewFile.
  const older = await openView('plant_flp.flp')
  // One node is the background. A rule for each of the others means that no point of this file was
  // left unmatched.
  expect(older.rules).toHaveLength(older.nodes.length - 1)
})

test('a .flp comes back from the unit as it was, but for the label that was moved', async () => {
  const { main, url, user, openView } = await openSite()
  const { view, rules, nodes } = await openView('sitefp1.flp')
  const before = parseFlpFile(base64Of(view.b64ByteArray))
  // Takes the label that has no rule, the one that a save could most easily lose. The unreachable
  // call throws if the sample file no longer has such a point.
  const moved = nodes.find(({ id }) => id === view.unmatched[0]?.cellId) ?? expect.unreachable()
  // The old position is read before the move, since it is the only means below of finding the same
  // point in the original file.
  const { x, y } = moved.position
  moved.position = { x: -7, y: 11 }

  // The positions are taken from the nodes, and the unmatched points must be handed over
  // separately because no rule stands for them.
  const points = rulesToUnitDataPoints({ rules, nodes }, view.unmatched)
  const file = base64Of(writeFlpDataPoints(view.b64ByteArray, points))
  const result = await uploadUnitFileBase64(file, false, url, user, 'graphics/sitefp2.flp')
  expect(result).toEqual({ succeeded: true })

  const after = parseFlpFile(base64Of(main.files.get('graphics/sitefp2.flp') ?? Buffer.of()))
  const expected = before.projectDatapointsParsed.map((point) =>
    point.x === x && point.y === y ? { ...point, ...moved.position } : point,
  )
  expect(base64Of(after.imageParsed)).toBe(base64Of(before.imageParsed))
  expect(sorted(after.projectDatapointsParsed)).toEqual(sorted(expected))

  // A deleted label takes its point along, although view.unmatched still lists it: 13 points less
  // one are 12.
  const withoutIt = nodes.filter((node) => node !== moved)
  expect(rulesToUnitDataPoints({ rules, nodes: withoutIt }, view.unmatched)).toHaveLength(12)
})

test('of several devices at one node, each label keeps its own', async () => {
  const { main, openView } = await openSite()
  const path = 'graphics/sitefp1.flp'
  const file = main.files.get(path) ?? Buffer.of()
  const { projectDatapointsParsed: points } = parseFlpFile(base64Of(file))
  const label = points.find(({ nodetype }) => nodetype === 16) ?? expect.unreachable()
  // Three copies that differ only in their point number, even sharing one position. The order 0,
  // 2, 1 exposes a matching that sorts them or takes the first device for each.
  const labels = [0, 2, 1].map((point) => ({ ...label, point }))
  main.files.set(path, Buffer.from(writeFlpDataPoints(file, labels)))
  const devices = labels.map(
    ({ node, point }) =>
      `<device nodetype="16" node="${node}" mod="0" point="${point}" filex="1" host="0"/>`,
  )
  // The unit has to report the same three devices, or the labels would have nothing to match.
  main.trouble({ reply: `<resp error="0">${devices.join('')}</resp>` }, { action: 'read_generic' })

  const { rules, nodes } = await openView('sitefp1.flp')
  expect(rulesToUnitDataPoints({ rules, nodes }).map(({ point }) => point)).toEqual([0, 2, 1])
})

/**
 * Keyed by file name. Each entry gives the site that holds the file, the number of its points that
 * find a match, and a parse and write pair that hides the different shapes of the two formats.
 */
const LOCAL_KINDS = {
  'u0site1.vz2': {
    site: stillSupermarket,
    matched: 7,
    parse(file: string) {
      const { parsedImage, parsedDatapoints } = parseLocalVz2File(file)
      return { image: parsedImage, points: parsedDatapoints }
    },
    write: writeLocalVz2DataPoints,
  },
  'u0site1.viz': {
    site: olderSite,
    matched: 2,
    parse(file: string) {
      const { imageParsed, projectDatapointsParsed } = parseVizFile(file, t, { unit_addr: '0' })
      return { image: imageParsed, points: projectDatapointsParsed }
    },
    // splitVizPicture gives the palette and the pixels, the first two arguments of buildVizFile,
    // so the picture is put together again from its parts.
    write: (file: Uint8Array, points: ProjectDataPoint[]) =>
      buildVizFile(...splitVizPicture(file), t, points),
  },
}

test.each(Object.entries(LOCAL_KINDS))('%s survives both editors', async (name, kind) => {
  const { url, user, reach } = await openSite(kind.site())
  const isNewer = name.endsWith('.vz2')
  const { b64 } = await getUnitFileBase64([user, url, name, isNewer])
  const { image, points } = kind.parse(b64)
  const drawn = await buildGraphModelFromDataPoints(image, points, ...reach, isNewer)
  const { xml, mappings, unmatched } = drawn
  expect(mappings).toHaveLength(kind.matched)

  const rules = dataPointsToLocalRules(mappings, points, isNewer)
  const nodes = drawingToNodes(xml, rules, true, t)
  const positionOf = (id: string) => nodes.find((node) => node.id === id)?.position
  // Offers just the two calls through which a position is looked up, and answers from the same
  // nodes, so both ways of saving see equal positions.
  const canvas = { getCell: (id: string) => ({ getGeometry: () => positionOf(id) }) }
  for (const saved of [
    rulesToLocalFileDataPoints({ rules, nodes }, isNewer, unmatched),
    rulesToLocalDataPoints(localDataPointsToRules(mappings, points), canvas, unmatched),
  ]) {
    // The points are written into the bytes of the original file, then read again as a later
    // session would.
    const after = kind.parse(base64Of(kind.write(Buffer.from(b64, 'base64'), saved)))
    expect(Buffer.from(after.image).equals(image)).toBe(true)
    // The original is parsed anew here, so a change made to the points on the way cannot slip into
    // the expected value.
    expect(sorted(after.points)).toEqual(sorted(kind.parse(b64).points))
  }
})

test('a unit that cannot list its points fails only the files that name it', async () => {
  const { main, annex, units, user, urlOf, networkOf } = await openSite()
  // Every request to the annex fails from here on, while the main unit still answers.
  annex.trouble('http-500', { times: Infinity })
  const migrate = (name: string) => {
    // Takes the file straight from the simulated unit, so a failure can only come from the listing
    // of the points.
    const files = [{ name, b64: base64Of(main.files.get(name) ?? Buffer.of()) }]
    return parseFlpFilesToViews(units, user, files, urlOf, networkOf)
  }

  const [view] = await migrate('user_html/floor1.flp')
  expect(view?.mappings).toHaveLength(7)
  // The error carries the unit that failed, here the annex with address 1, so a caller can name
  // it.
  await expect(migrate('graphics/sitefp1.flp')).rejects.toMatchObject({
    message: 't3198',
    unit: { unit_addr: '1' },
  })
})

test('a lost session comes through a file read and the matching as what it is', async () => {
  const { main, openView } = await openSite()
  // The first action breaks the read of the file, the second the matching that follows. Wrapped as
  // some other failure, neither would be recognised as a lost session.
  for (const action of ['get_file', 'read_sensors']) {
    main.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action })
    await expect(openView('sitefp1.flp')).rejects.toSatisfy(isSessionLost)
  }
})

test('a file goes up in small chunks and comes down in pieces; a refusal is a result', async () => {
  const { main, url, user } = await openSite(oneUnitSite({ pieceSize: 30_000 }))
  // One byte more than a full chunk holds: 61,440 Base64 characters carry 61,440 / 4 * 3 = 46,080
  // bytes, so the last byte needs a second chunk of 4 characters.
  const file = Buffer.alloc(46_081, 'plan').toString('base64')
  const upload = () => uploadUnitFileBase64(file, true, url, user, 'graphics/a.flp')

  await upload()
  // The size counts Base64 characters of the chunk, but the offset is the byte length of the whole
  // file in both commands. Only the last one says done.
  expect(main.commands('load_file').map(({ attributes }) => attributes)).toMatchObject([
    { size: '61440', offset: '46081', done: '0' },
    { size: '4', offset: '46081', done: '1' },
  ])
  // The upload names the folder; the read finds the same file by its bare name.
  expect(await readUnitFileChunked([user, url, 'a.flp'])).toMatchObject({ b64: file })
  // At 30,000 bytes a piece, 46,081 bytes take two reads, of 30,000 and 16,081.
  expect(main.commands('get_file')).toHaveLength(2)

  vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  main.trouble('http-500', { action: 'load_file' })
  // The upload does not throw, so a caller has to look at succeeded.
  expect(await upload()).toEqual({ succeeded: false, error: expect.any(Error) })
})

test('a group of the parameter tree that cannot be read stays empty, and alone', async () => {
  const { main, url, user } = await openSite()
  main.trouble('http-500', { action: 'read_relays', times: Infinity })
  const read = () => readUnitBranch({ id: '0', name: 'Main', url, network: { addr: '0' } }, user)
  const branch = await read()

  const ids = listLeaves([branch]).map(({ id }) => id)
  expect(branch.isIncomplete).toBe(true)
  // A group without children counts as a leaf itself. Its id is the unit's id followed by the
  // action, so this is the only group that stayed empty.
  expect(ids.filter((id) => id.startsWith('0'))).toEqual(['0read_relays'])
  expect(ids).toContainEqual(expect.stringMatching(/^generic_0-16-/))
  expect(ids).toContainEqual(expect.stringMatching(/^misc_0-6-/))

  // With nothing readable at all the read fails, instead of giving a tree of empty groups.
  main.trouble('http-500', { times: Infinity })
  await expect(read()).rejects.toThrow()
})

test("a local graphic has the login unit's points, whichever unit is selected", async () => {
  const { main, url, user, units, mainUnit, urlOf, networkOf } = await openSite()
  // The name has a "-" of its own, so only the final "-2" of the graph id below may be cut off to
  // find the file.
  main.files.set('user/u0site1-old.vz2', main.files.get('user/u0site1.vz2') ?? Buffer.of())
  // Selects the annex on purpose: records of a .vz2 hold no host and otherwise go to the selected
  // unit.
  setSelectedUnit(units[1] ?? mainUnit)

  const { file, mappings } = await openLocalGraphic({
    ...{ url, user, urlOf, t, graphId: 'u0site1-old-2' },
    ...{ loginUnit: mainUnit, isHM60A: true, unitNetworkOf: networkOf },
  })
  expect(file.name).toBe('u0site1-old.vz2')
  expect(mappings).not.toEqual([])
})
