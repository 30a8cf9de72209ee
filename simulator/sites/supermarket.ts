import type { SiteRecord, UnitRecord } from '../records'
// Loading the topics makes them add their shares.
import '../topics/handlers'
import { withShares } from './shares'
import { minutesAgo, numbered } from './shorthand'

const HOUR = 60
const DAY = 24 * HOUR

/** The store that `npm start` shows. It takes logins over HTTP and over HTTPS. */
export function supermarket(seed = 1): SiteRecord {
  return withShares({
    storeName: 'Harbour Road Market',
    live: true,
    seed,
    units: [refrigerationUnit(), buildingUnit()],
  })
}

function refrigerationUnit(): UnitRecord {
  return {
    name: 'Refrigeration',
    security: 'migration',
    strongPasswords: true,
    racks: [
      {
        name: 'Rack A chilled',
        condenser: { name: 'Condenser A' },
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
              { name: 'Drinks', setpoint: 4 },
              { name: 'Dairy cold room', setpoint: 2 },
            ],
          },
        ],
      },
      {
        name: 'Rack B frozen',
        condenser: { name: 'Condenser B', setpoint: 26 },
        suctionGroups: [
          {
            name: 'Suction B1 frozen',
            setpoint: 0.5,
            cases: [
              ...numbered('Frozen food', 4, -22),
              ...numbered('Ice cream', 2, -25),
              { name: 'Freezer room', setpoint: -23, runsWarm: true },
            ],
          },
        ],
      },
    ],
    meters: [{ name: 'Refrigeration plant', setpoint: 48 }],
    sensors: [
      { name: 'Plant room temp', setpoint: 24 },
      { name: 'Heat reclaim water', setpoint: 52 },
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
      { name: 'Controller offline', device: 'Deli counter', occurredAt: minutesAgo(2 * HOUR) },
    ],
  }
}

function buildingUnit(): UnitRecord {
  return {
    name: 'Building',
    security: 'migration',
    strongPasswords: true,
    hvac: [
      ...numbered('Sales floor RTU', 2, 20),
      { name: 'Bakery RTU', setpoint: 22 },
      { name: 'Offices', setpoint: 21 },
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
    ],
    sensors: [
      { name: 'Stockroom temp', setpoint: 16 },
      { name: 'Server cabinet temp', setpoint: 25 },
    ],
    inputs: [{ name: 'Loading bay door' }, { name: 'Fire panel fault' }],
    relays: [{ name: 'Entrance air curtain' }, { name: 'Bakery extractor' }],
    variableOutputs: [{ name: 'Fresh air damper', setpoint: 35 }],
    // biome-ignore format: a table reads best with one row to a line
    alarms: [
      { name: 'High zone temperature', device: 'Bakery RTU', setting: 27, value: 28.3, state: 'cleared', level: 'Normal', actionNumber: 3, occurredAt: minutesAgo(2 * DAY + 305) },
      { name: 'Filter dirty', device: 'Sales floor RTU 2', level: 'Normal', actionNumber: 4, occurredAt: minutesAgo(9 * HOUR + 48) },
    ],
  }
}
