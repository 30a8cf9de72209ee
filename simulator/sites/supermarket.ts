/*
 * Builds the record of a two-unit store and derives a still and an older variant from it. The unit
 * literals first pass through the shares that topics have registered, then through the graphics
 * step; the variants lay their changes over that finished result. Importing the topic handlers has
 * to stay, though no name is taken from it, because loading them is what fills the list that
 * `withShares` runs through. Each call builds its units anew, so what a share changes in one store
 * does not reach the next.
 */
import { withSupermarketGraphics } from '../graphics/siteGraphics'
import type { SiteRecord, UnitRecord } from '../records'
// Loading the topics makes them add their shares.
import '../topics/handlers'
import { withShares } from './shares'
import { HACCP_SOFTWARE, minutesAgo, numbered, withUnits } from './shorthand'

/**
 * Counted in minutes, because `minutesAgo` multiplies by 60,000 to get milliseconds: `5 * HOUR +
 * 22` is 322 minutes, or 5 h 22 min before the call.
 */
const HOUR = 60
/**
 * 1440 minutes, so `6 * DAY + 200` gives 8840: six days, three hours and twenty minutes back.
 */
const DAY = 24 * HOUR

/** The store that `npm start` shows. It takes logins over HTTP and over HTTPS. */
export function supermarket(seed = 1): SiteRecord {
  // Shares return nothing and work by changing this object in place, in the order in which they
  // were added. Both units are already there when they run, refrigeration at index 0 and building
  // at index 1, so swapping the two would also swap their addresses in `startSite`.
  const site = withShares({
    storeName: 'Harbour Road Market',
    live: true,
    seed,
    units: [refrigerationUnit(), buildingUnit()],
  })
  // Comes after the shares, so that the graphics step is handed the site with their additions.
  return withSupermarketGraphics(site)
}

/** The same store on a morning that never moves on, for tests that look for known values. */
export function stillSupermarket(seed = 1): SiteRecord {
  // `live` must follow the spread, or the `true` from `supermarket` would win. Shares and graphics
  // have already run with `live` on by this point, and alarm times still count back from the
  // moment of the call.
  return { ...supermarket(seed), live: false }
}

/** The still store on G08 units over HTTP. The first lists its logged points on two pages. */
export function olderSupermarket(): SiteRecord {
  // `security` is written out as undefined on purpose: a spread copies the key and so replaces
  // 'migration', whereas leaving it out would keep the session setting.
  const older = { software: 'G08.095.012', security: undefined, strongPasswords: false }
  // `withUnits` lays these three fields over both units and keeps the rest, such as racks and
  // alarms. The protocol belongs to the site, and without it `startSite` would fall back to https.
  return { ...withUnits(stillSupermarket(), older), protocol: 'http:' }
}

/**
 * Names tie the parts together: an alarm's `device` repeats the name of equipment listed above it,
 * and `levelSensor` repeats that of a sensor. Some exist only through `numbered`: 'Ice cream 2'
 * comes from `numbered('Ice cream', 2, -25)`, so lowering that count to 1 would leave its alarm
 * without a matching case.
 */
function refrigerationUnit(): UnitRecord {
  // Alarms run from oldest to newest, and their figures agree with their names: -17.6 lies above
  // the limit of -19 for high temperature, 1.6 below 1.8 for low suction pressure.
  return {
    name: 'Refrigeration',
    software: HACCP_SOFTWARE,
    security: 'migration',
    strongPasswords: true,
    racks: [
      {
        name: 'Rack A chilled',
        condenser: { name: 'Condenser A', fanInAlarm: 3 },
        suctionGroups: [
          {
            name: 'Suction A1 meat',
            setpoint: 2.6,
            cases: [
              ...numbered('Fresh meat', 3, 0),
              { name: 'Poultry', setpoint: 0 },
              { name: 'Fish counter', setpoint: -1 },
              { name: 'Deli counter', setpoint: 1, offline: true },
              { name: 'Meat cold room', setpoint: 0 },
            ],
          },
          {
            name: 'Suction A2 dairy',
            setpoint: 3.3,
            cases: [
              ...numbered('Dairy', 4, 2),
              { name: 'Ready meals', setpoint: 2, runsWarm: true },
              ...numbered('Produce', 2, 5),
              { name: 'Drinks', setpoint: 4, isRZ2: true },
              { name: 'Dairy cold room', setpoint: 2 },
            ],
          },
        ],
      },
      {
        name: 'Rack B frozen',
        condenser: { name: 'Condenser B', setpoint: 26, evaporative: true },
        suctionGroups: [
          {
            name: 'Suction B1 frozen',
            setpoint: 0.5,
            offlineCompressor: 3,
            cases: [
              ...numbered('Frozen food', 4, -22),
              ...numbered('Ice cream', 2, -25),
              { name: 'Freezer room', setpoint: -23, runsWarm: true },
            ],
          },
        ],
      },
    ],
    packs: [
      {
        name: 'Pack C',
        gasCooler: { name: 'Gas cooler' },
        hpControl: { name: 'HP control' },
        receiver: { name: 'Receiver' },
        heatReclaim: { name: 'Heat reclaim' },
        tapWater: { name: 'Tap water' },
        levelSensor: 'Receiver level',
        suctionGroups: [
          {
            name: 'Suction C MT',
            setpoint: 25.5,
            cases: [
              { name: 'Cheese', setpoint: 3 },
              { name: 'Flowers', setpoint: 6, withoutModel: true },
            ],
          },
          {
            name: 'Suction C LT',
            setpoint: 12.3,
            cases: [{ name: 'Island freezer', setpoint: -22, threeSections: true }],
          },
        ],
      },
    ],
    meters: [{ name: 'Refrigeration plant', setpoint: 48 }],
    sensors: [
      { name: 'Plant room temp', setpoint: 24 },
      { name: 'Heat reclaim water', setpoint: 52 },
      { name: 'Receiver level', setpoint: 45, quantity: 'percent' },
    ],
    inputs: [{ name: 'Freezer room door' }, { name: 'Meat room door' }, { name: 'Gas leak alarm' }],
    relays: [{ name: 'Rail heat' }, { name: 'Alarm beacon', value: 0 }],
    variableOutputs: [{ name: 'Plant room fan', setpoint: 40 }],
    // biome-ignore format: a table reads best with one row to a line
    alarms: [
      { name: 'Power restored', state: 'cleared', level: 'Log only', actionNumber: 8, occurredAt: minutesAgo(6 * DAY + 200) },
      { name: 'High temperature', device: 'Ice cream 2', setting: -19, value: -17.6, state: 'cleared', occurredAt: minutesAgo(4 * DAY + 75) },
      { name: 'Low suction pressure', device: 'Suction A1 meat', setting: 1.8, value: 1.6, state: 'cleared', level: 'Severe', actionNumber: 2, occurredAt: minutesAgo(3 * DAY + 410) },
      { name: 'Door open too long', device: 'Freezer room door', state: 'cleared', level: 'Normal', actionNumber: 3, occurredAt: minutesAgo(DAY + 130) },
      { name: 'Fan 3 safety cut-out', device: 'Condenser A', state: 'acked', level: 'Severe', actionNumber: 2, occurredAt: minutesAgo(19 * HOUR + 7) },
      { name: 'Defrost time exceeded', device: 'Frozen food 3', level: 'Normal', actionNumber: 3, occurredAt: minutesAgo(5 * HOUR + 22) },
      { name: 'Controller offline', device: 'Deli counter', occurredAt: minutesAgo(3 * HOUR) },
    ],
  }
}

/**
 * Here too alarms lean on generated names: 'Sales floor RTU 2' is the second item of
 * `numbered('Sales floor RTU', 2, 20)`, which sets both to 20.
 */
function buildingUnit(): UnitRecord {
  // `atNight` stands on the outside zone and, through the `map`, on each of its lights as well, so
  // a light added to that array gets the flag without further work.
  return {
    name: 'Building',
    software: HACCP_SOFTWARE,
    security: 'migration',
    strongPasswords: true,
    hvac: [
      ...numbered('Sales floor RTU', 2, 20),
      { name: 'Bakery RTU', setpoint: 22 },
      { name: 'Offices', setpoint: 21 },
      { name: 'Stockroom heater', setpoint: 16, withoutModel: true },
    ],
    lightingZones: [
      {
        name: 'Sales floor',
        lights: [{ name: 'Aisles 1-6' }, { name: 'Aisles 7-12' }, { name: 'Checkouts' }],
      },
      { name: 'Back of house', lights: [{ name: 'Stockroom' }, { name: 'Loading bay' }] },
      {
        name: 'Outside',
        atNight: true,
        lights: ['Shop sign', 'Car park'].map((name) => ({ name, atNight: true })),
      },
    ],
    meters: [
      { name: 'Main incomer', setpoint: 115 },
      { name: 'HVAC panel', setpoint: 26 },
      { name: 'Lighting panel', setpoint: 14 },
      { name: 'Bakery ovens', setpoint: 18, withoutModel: true },
    ],
    sensors: [
      { name: 'Stockroom temp', setpoint: 16 },
      { name: 'Server cabinet temp', setpoint: 25 },
    ],
    inputs: [{ name: 'Loading bay door' }, { name: 'Fire panel fault' }],
    relays: [{ name: 'Entrance air curtain' }, { name: 'Bakery extractor' }],
    variableOutputs: [{ name: 'Fresh air damper', setpoint: 35 }],
    drives: [{ name: 'Supply fan drive', logsNothing: true }],
    // biome-ignore format: a table reads best with one row to a line
    alarms: [
      { name: 'High zone temperature', device: 'Bakery RTU', setting: 27, value: 28.3, state: 'cleared', level: 'Normal', actionNumber: 3, occurredAt: minutesAgo(2 * DAY + 305) },
      { name: 'Filter dirty', device: 'Sales floor RTU 2', level: 'Normal', actionNumber: 4, occurredAt: minutesAgo(9 * HOUR + 48) },
    ],
  }
}
