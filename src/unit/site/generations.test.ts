import { expect, it } from 'vitest'
import {
  isNewerGeneration,
  isOlderGeneration,
  isUnitGeneration,
  splitByCompatibility,
  unitOrSite,
} from './generations'

it.each([
  ['compatibleUnits', ['G08.091', 'G08.100', 'G09.001', 'G10.000.001']],
  ['nonRecommendedUnits', ['G03.051', 'G08.045', 'G09.000']],
  ['incompatibleUnits', ['G08.020', 'G07.999', 'G10', 'constructor.1']],
  ['unknownUnits', ['', undefined]],
] as const)('%s are %j', (list, versions) => {
  const units = versions.map((software) => ({ unit_addr: '0', software }))
  expect(splitByCompatibility(units)[list]).toEqual(units)
})

it('judges a site by its first unit', () => {
  const units = [{ software: 'G08.091' }, { software: 'G09.001' }]
  expect([isOlderGeneration(units), isNewerGeneration(units), isOlderGeneration([])]).toEqual([
    true,
    false,
    false,
  ])
})

it('judges a unit by itself, or by its site where it tells no software', () => {
  const site = [{ software: 'G08.091' }, { software: 'G09.001' }, { software: '' }]
  expect(site.map((unit) => isOlderGeneration(unitOrSite(unit, site)))).toEqual([true, false, true])
})

it.each([
  ['G08.044', ['G08'], false],
  ['G08.045', [], true],
  ['G09.001', ['G09'], true],
] as const)('%s among %j has the system menu: %s', (software, generations, expected) => {
  expect(isUnitGeneration([{ software }], generations, true)).toBe(expected)
})
