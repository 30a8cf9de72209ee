// A fixture's caption is the name of its device, so that a label finds its place by that.
import type { Fixture, Plan } from './pictures'

const CASE_WIDTH = 92
const CASE_HEIGHT = 58

export const SALES_FLOOR: Plan = {
  width: 800,
  height: 450,
  fixtures: [
    ['building', 0, 0, 800, 450],
    ['backOfHouse', 0, 0, 800, 104],
    ...room('coldRoom', 2, 2, 104, 76, 'Meat cold room'),
    ...room('coldRoom', 104, 2, 106, 76, 'Dairy cold room'),
    ...room('freezerRoom', 208, 2, 194, 76, 'Freezer room'),
    ...room('room', 400, 2, 106, 76, 'Stockroom'),
    ...room('room', 504, 2, 294, 76, 'Plant room'),
    ['door', 384, 100, 32, 4],
    ['door', 796, 80, 4, 18],
    ...row('chilled', 8, 107, ['Fresh meat 1', 'Fresh meat 2', 'Fresh meat 3', 'Poultry']),
    ...row('chilled', 424, 107, ['Dairy 1', 'Dairy 2', 'Dairy 3', 'Dairy 4']),
    ...column('chilled', 8, 188, ['Fish counter', 'Deli counter', 'Cheese']),
    ...column('chilled', 700, 188, ['Ready meals', 'Drinks']),
    ...column('counter', 700, 304, ['Bakery']),
    ...several('shelves', 6, 42, [128, 188, 20, 161]),
    ...row('frozen', 392, 188, ['Frozen food 1', 'Frozen food 2', 'Ice cream 1']),
    ...row('frozen', 392, 246, ['Frozen food 3', 'Frozen food 4', 'Ice cream 2']),
    ['frozen', 434, 318, 192, CASE_HEIGHT, 'Island freezer'],
    ...row('produce', 8, 384, ['Produce 1', 'Produce 2', 'Flowers']),
    ...doorway(304, 450, 'Entrance'),
    ...several('checkout', 6, 46, [412, 388, 18, 40]),
    ['sign', 412, 426, 248, 12, 'Checkouts'],
    ...doorway(700, 450, 'Exit'),
  ],
}

export const PLANT_ROOM: Plan = {
  width: 800,
  height: 450,
  fixtures: [
    ['backOfHouse', 0, 0, 800, 450],
    ['door', 370, 446, 60, 4],
    ...rack(30, ['Condenser A', 'Rack A chilled', 'Suction A1 meat', 'Suction A2 dairy']),
    ...rack(160, ['Condenser B', 'Rack B frozen', 'Suction B1 frozen']),
    ...rack(290, ['Gas cooler', 'Receiver', 'Suction C MT', 'Suction C LT']),
    ['room', 640, 2, 158, 446],
    ['door', 640, 390, 2, 40],
    ['machine', 660, 30, 120, 76, 'Switchboard'],
    ['machine', 660, 160, 120, 76, 'Ventilation'],
    ['machine', 660, 290, 120, 76, 'Hot water tank'],
  ],
}

export const ROOF: Plan = {
  width: 800,
  height: 450,
  fixtures: [
    ['backOfHouse', 0, 0, 800, 450],
    ['mat', 4, 210, 792, 30],
    ['machine', 60, 80, 150, 90, 'Bakery RTU'],
    ['machine', 325, 80, 150, 90, 'Offices'],
    ['machine', 590, 80, 150, 90, 'Fresh air damper'],
    ['machine', 190, 280, 150, 90, 'Sales floor RTU 1'],
    ['machine', 460, 280, 150, 90, 'Sales floor RTU 2'],
  ],
}

/** In the one size that the older units show. */
export const CORNER_SHOP: Plan = {
  width: 792,
  height: 548,
  fixtures: [
    ['building', 0, 0, 792, 548],
    ['backOfHouse', 0, 0, 792, 130],
    ...room('coldRoom', 2, 2, 250, 96, 'Cold room'),
    ...room('room', 250, 2, 292, 96, 'Stockroom'),
    ...room('room', 540, 2, 250, 96, 'Plant room'),
    ['door', 376, 126, 40, 4],
    ['chilled', 10, 136, 170, 70, 'Dairy 1'],
    ['chilled', 180, 136, 170, 70, 'Dairy 2'],
    ['chilled', 442, 136, 170, 70, 'Fresh meat'],
    ['chilled', 612, 136, 170, 70, 'Drinks'],
    ...several('shelves', 9, 80, [60, 250, 30, 181]),
    ['produce', 10, 472, 220, 66, 'Produce'],
    ...doorway(352, 548, 'Entrance'),
    ...several('checkout', 3, 70, [560, 472, 26, 50]),
    ['sign', 560, 523, 166, 12, 'Checkouts'],
  ],
}

/** Runs of fifteen cases, back to back. */
export function hallOfCases(names: string[]): Plan {
  const runs = Array.from({ length: Math.ceil(names.length / 15) }, (_, run) =>
    row(
      'chilled',
      30,
      30 + run * CASE_HEIGHT + (run >> 1) * 24,
      names.slice(run * 15).slice(0, 15),
    ),
  )
  const [width, height] = [60 + 15 * CASE_WIDTH, 48 + runs.length * (CASE_HEIGHT + 12)]
  return { width, height, fixtures: [['building', 0, 0, width, height], ...runs.flat()] }
}

type Kind = Fixture[0]

function row(kind: Kind, x: number, y: number, names: string[]) {
  return names.map<Fixture>((name, n) => [
    kind,
    x + n * CASE_WIDTH,
    y,
    CASE_WIDTH,
    CASE_HEIGHT,
    name,
  ])
}

function column(kind: Kind, x: number, y: number, names: string[]) {
  return names.flatMap((name, n) => row(kind, x, y + n * CASE_HEIGHT, [name]))
}

function several(
  kind: Kind,
  length: number,
  step: number,
  [x, y, width, height]: [number, number, number, number],
) {
  return Array.from({ length }, (_, n): Fixture => [kind, x + n * step, y, width, height])
}

function room(...fixture: Fixture): Fixture[] {
  const [, x, y, width, height] = fixture
  return [fixture, ['door', x + width / 2 - 14, y + height - 2, 28, 2]]
}

function doorway(x: number, wall: number, caption: string): Fixture[] {
  return [
    ['mat', x, wall - 26, 76, 22, caption],
    ['door', x, wall - 4, 76, 4],
  ]
}

/** Machines from left to right on their pipes, the hot side first. */
function rack(y: number, names: string[]): Fixture[] {
  return [
    ['hotPipe', 100, y + 30, 150, 5],
    ['suctionPipe', 250, y + 42, (names.length - 2) * 150, 5],
    ...names.map<Fixture>((name, n) => ['machine', 30 + n * 150, y, 124, 76, name]),
  ]
}
