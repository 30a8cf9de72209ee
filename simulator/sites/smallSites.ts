// Small and still, for tests. Each takes changes to lay over its units.
import { cornerShopGraphics } from '../graphics/siteGraphics'
import type { SiteRecord, UnitRecord } from '../records'

type Changes = Partial<UnitRecord>

/** One G08 unit over HTTP: no metadata, no sessions. */
export function olderSite(changes: Changes = {}): SiteRecord {
  const files = cornerShopGraphics(mainUnit())
  return {
    storeName: 'Corner Market',
    protocol: 'http:',
    units: [{ ...mainUnit(), software: 'G08.095.012', files, ...changes }],
  }
}

/** One G09 unit over HTTPS with session tokens. */
export function oneUnitSite(changes: Changes = {}): SiteRecord {
  return { storeName: 'Store 7', units: [{ ...mainUnit(), security: 'migration', ...changes }] }
}

/** Two G09 units over HTTPS with session tokens. */
export function twoUnitSite(main: Changes = {}, annex: Changes = {}): SiteRecord {
  const site = oneUnitSite(main)
  site.units.push({ ...annexUnit(), security: 'migration', ...annex })
  return site
}

/** A G09 unit and a G08 unit, over HTTP without sessions. */
export function mixedSite(main: Changes = {}, annex: Changes = {}): SiteRecord {
  const older = { software: 'G08.095.012', security: undefined, ...annex }
  return { ...twoUnitSite({ security: undefined, ...main }, older), protocol: 'http:' }
}

/** For a run that must go on after the unit in the middle. */
export function threeUnitSite(
  main: Changes = {},
  annex: Changes = {},
  bakery: Changes = {},
): SiteRecord {
  const site = twoUnitSite(main, annex)
  site.units.push({
    name: 'Bakery',
    hvac: [{ name: 'Bakery RTU' }],
    security: 'migration',
    ...bakery,
  })
  return site
}

/** Two units with two of whatever a menu lets the user choose between. */
export function menuSite(main: Changes = {}, annex: Changes = {}): SiteRecord {
  const site = twoUnitSite()
  for (const [place, unit] of site.units.entries()) {
    const [rack] = unit.racks ?? []
    const name = `${rack?.suctionGroups?.[0]?.name} 2`
    rack?.suctionGroups?.push({
      name,
      setpoint: 2.4 - place,
      cases: [{ name: `${unit.name} cold room` }],
    })
    unit.relays = [{ name: 'Door air curtain' }, { name: 'Rail heat' }]
    unit.sensors ??= [{ name: 'Stockroom temp' }, { name: 'Loading bay temp' }]
    unit.leakDetectors = [{ name: 'Plant room detector' }, { name: 'Cold room detector' }]
    Object.assign(unit, [main, annex][place])
  }
  return site
}

/** A rack that is still being fitted, with no suction group yet, in front of a working one. */
export function bareRackSite(): SiteRecord {
  const newRack = { name: 'New rack', condenser: { name: 'New condenser' } }
  return oneUnitSite({ racks: [newRack, ...(mainUnit().racks ?? [])] })
}

/** A unit as it is delivered: no equipment at all. */
export function emptySite(changes: Changes = {}): SiteRecord {
  return { storeName: 'New store', units: [{ name: 'Main', security: 'migration', ...changes }] }
}

function mainUnit(): UnitRecord {
  return {
    name: 'Main',
    racks: [
      {
        name: 'Rack A',
        condenser: { name: 'Condenser A' },
        suctionGroups: [
          {
            name: 'Suction MT',
            cases: [
              { name: 'Dairy 1', value: 9.1 },
              { name: 'Dairy 2', defrosting: true },
              { name: 'Fresh meat', setpoint: 0 },
            ],
          },
        ],
      },
    ],
    hvac: [{ name: 'Sales floor RTU' }],
    lightingZones: [{ name: 'Sales floor', lights: [{ name: 'Aisles' }, { name: 'Checkouts' }] }],
    meters: [{ name: 'Main incomer' }],
    relays: [{ name: 'Door air curtain' }],
    inputs: [{ name: 'Cold room door' }],
    sensors: [{ name: 'Plant room temp' }, { name: 'Outdoor temp', setpoint: 11 }],
    variableOutputs: [{ name: 'Plant room fan' }],
    // biome-ignore format: a table reads best with one row to a line
    alarms: [
      { ref: 1041, name: 'Defrost time exceeded', device: 'Fresh meat', state: 'cleared', level: 'Normal', actionNumber: 3, occurredAt: new Date(2024, 2, 4, 6, 30) },
      { ref: 1042, name: 'Condenser fan fault', device: 'Condenser A', state: 'acked', level: 'Severe', actionNumber: 2, occurredAt: new Date(2024, 2, 5, 9, 12) },
      { ref: 1043, name: 'High temperature', device: 'Dairy 1', setting: 8, value: 9.1, occurredAt: new Date(2024, 2, 5, 14, 7) },
    ],
  }
}

function annexUnit(): UnitRecord {
  const cases = [
    { name: 'Ice cream', setpoint: -24, value: -15.2 },
    { name: 'Frozen food', setpoint: -22 },
  ]
  return {
    name: 'Annex',
    racks: [
      {
        name: 'Rack B',
        condenser: { name: 'Condenser B' },
        suctionGroups: [{ name: 'Suction LT', setpoint: 0.6, cases }],
      },
    ],
    // biome-ignore format: a table reads best with one row to a line
    alarms: [
      { ref: 2001, name: 'High temperature', device: 'Ice cream', setting: -18, value: -15.2, occurredAt: new Date(2024, 2, 5, 13, 41) },
    ],
  }
}
