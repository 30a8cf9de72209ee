// Which plans the ready sites have, and which labels lie on them.
import type { SiteRecord, UnitRecord } from '../records'
import { macAddressOf } from '../topics/units'
import { flpFile, projectFile, vizFile, vz2File, wideFlpFile } from './graphicFiles'
import { type LabelWish, labelMaker } from './labels'
import type { Plan } from './pictures'
import { CORNER_SHOP, hallOfCases, PLANT_ROOM, ROOF, SALES_FLOOR } from './plans'
import { storageFile, storageNameOf } from './storedViews'

/** The name of every simulated site's view storage, on its first unit or in the blob store. */
export const STORAGE_NAME = storageNameOf(macAddressOf(0))

const SVG_SCALE = 1.5
const COLD_KINDS = ['chilled', 'frozen', 'produce', 'coldRoom', 'freezerRoom']

const DOOR = { device: 'Freezer room door', on: 'Freezer room' }
const ROOM_SENSOR = { device: 'Plant room temp', on: 'Plant room' }
const BACK_OF_HOUSE: LabelWish[] = [
  DOOR,
  { device: 'Stockroom temp', on: 'Stockroom' },
  ROOM_SENSOR,
  { device: 'Plant room fan', on: 'Plant room' },
  { device: 'Refrigeration plant', on: 'Plant room' },
]
const SOME_CASES = ['Fresh meat 1', 'Dairy 1', 'Ready meals', 'Frozen food 3', 'Deli counter']
const MACHINES = [
  ...captionsOf(PLANT_ROOM, ['machine']).slice(0, -3),
  { device: 'Main incomer', on: 'Switchboard' },
  { device: 'Plant room fan', on: 'Ventilation' },
  { device: 'Heat reclaim water', on: 'Hot water tank' },
]

export function withSupermarketGraphics(site: SiteRecord): SiteRecord {
  const labelsOn = labelMaker(site.units)
  const view = (plan: Plan, wishes: (string | LabelWish)[]) => ({
    plan,
    labels: labelsOn(plan, wishes),
  })
  // The flowers have no controller, and so no parameter to show.
  const cases = captionsOf(SALES_FLOOR, COLD_KINDS).filter((name) => name !== 'Flowers')
  const plant = view(PLANT_ROOM, MACHINES)
  const roof = view(ROOF, captionsOf(ROOF, ['machine']))
  const everyKindOfPoint = labelsOn(SALES_FLOOR, [
    ...SOME_CASES,
    ...BACK_OF_HOUSE,
    { device: 'Rail heat', on: 'Island freezer' },
    { device: 'Ice cream 1', isOld: true },
    { device: 'A sensor that was taken out', on: 'Flowers' },
  ])
  const ofFirstUnit = labelsOn(SALES_FLOOR, [...SOME_CASES, DOOR, ROOM_SENSOR])

  return withFiles(site, {
    'graphics/sitefp1.flp': flpFile(SALES_FLOOR, everyKindOfPoint),
    'graphics/plant_flp.flp': wideFlpFile(PLANT_ROOM, plant.labels),
    'user/u0site1.vz2': vz2File(SALES_FLOOR, ofFirstUnit),
    'user/project.dpj': projectFile(['floor1.flp', 'floor2.flp']),
    'user_html/floor1.flp': flpFile(SALES_FLOOR, ofFirstUnit),
    'user_html/floor2.flp': flpFile(ROOF, roof.labels),
    [`user/${STORAGE_NAME}`]: storageFile([
      {
        name: 'Sales floor',
        form: 'node list',
        svgScale: SVG_SCALE,
        ...view(SALES_FLOOR, [
          ...cases,
          ...BACK_OF_HOUSE,
          { device: 'Bakery ovens', on: 'Bakery' },
        ]),
      },
      {
        name: 'Plant room',
        form: 'graph model',
        svgScale: SVG_SCALE,
        ...plant,
        subViews: [{ name: 'Roof', form: 'graph model', ...roof }],
      },
    ]),
  })
}

export function cornerShopGraphics(unit: UnitRecord) {
  const labels = labelMaker([unit])(CORNER_SHOP, [
    { device: 'Cold room door', on: 'Cold room' },
    'Dairy 1',
    { device: 'A sensor that was taken out', on: 'Drinks' },
  ])
  return {
    'user/u0site1.viz': vizFile(CORNER_SHOP, labels),
    'user_html/floor1.flp': flpFile(CORNER_SHOP, labels),
  }
}

/** For measuring on `largeSite()`: a view of 75 cases of each unit, and a small one to change to. */
export function withLargeView(site: SiteRecord): SiteRecord {
  const cases = site.units.flatMap(({ racks = [] }) =>
    racks
      .flatMap((rack) => rack.suctionGroups ?? [])
      .flatMap((group) => group.cases ?? [])
      .slice(0, 75)
      .map(({ name }) => name),
  )
  const view = (name: string, names: string[]) => {
    const plan = hallOfCases(names)
    const labels = labelMaker(site.units)(plan, names)
    return { name, form: 'node list' as const, svgScale: SVG_SCALE, plan, labels }
  }
  const views = [view('Whole store', cases), view('First aisle', cases.slice(0, 30))]
  return withFiles(site, { [`user/${STORAGE_NAME}`]: storageFile(views) })
}

function captionsOf({ fixtures }: Plan, kinds: string[]) {
  return fixtures.flatMap(([kind, , , , , caption]) => (kinds.includes(kind) && caption) || [])
}

function withFiles(site: SiteRecord, files: UnitRecord['files']): SiteRecord {
  const [first, ...others] = site.units
  return { ...site, units: [{ ...first, files: { ...first.files, ...files } }, ...others] }
}
