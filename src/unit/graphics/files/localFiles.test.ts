/*
 * Checks which name a new local graphic gets, given the unit's generation and the names already
 * listed, and that a full list gives none.
 */
import { expect, test } from 'vitest'
import { nextLocalViewFileName } from './localFiles'

// `u0site2` takes place 2 on unit 1 as well, while `u1site13` leaves place 3 free. In the last row
// place 4 is free, yet the five files rule out another by their count.
test.for([
  ['G09', ['u1site1.vz2', 'u1site3.vz2'], 'u1site2.vz2'],
  ['G10', ['u1site1.vz2', 'u0site2.vz2', 'u1site13.vz2'], 'u1site3.vz2'],
  ['G08', ['u1site1.viz', 'u1site2.vz2'], 'u1site2.viz'],
  ['G09', ['u0site1.vz2', 'u1site1.vz2', 'u0site2.vz2', 'u1site2.vz2', 'u0site3.vz2'], undefined],
] as const)('the next name on a %s unit that holds %j is %s', ([generation, names, next]) => {
  const unit = { unit_addr: '1', software: `${generation}.000.141` }
  expect(nextLocalViewFileName({ files: { file: [...names] } }, unit)).toBe(next)
})
