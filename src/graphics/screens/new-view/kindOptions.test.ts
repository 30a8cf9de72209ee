/*
 * Checks the refusals and the first choice together, because both derive from one situation. Each
 * row changes a base in which no kind is refused, then states the refusal keys in list order, '-'
 * for none, and the kind chosen first.
 */
import { expect, test } from 'vitest'
import { ViewKind } from '@/unit/graphics/constants'
import { findInitialKind, listKindOptions, type Situation } from './kindOptions'

const { REMOTE_VIEW_CLOUD: CLOUD, REMOTE_VIEW_SM: UNIT, LOCAL_VIEW: LOCAL } = ViewKind
/**
 * Each count is one below its limit: 14 cloud views leave one place, 15 leave none, and likewise 4
 * and 5 for the other two kinds.
 */
const ONE_PLACE_EACH: Situation = {
  isEmbedded: false,
  isStorageLoading: false,
  cloudCount: 14,
  offersUnitViews: true,
  offersLocalViews: true,
  isHM60A: true,
  softwareVersion: '4.10.0',
  servesOlderUi: false,
  hasListingFailed: false,
  unitViewCount: 4,
  localCount: 4,
}
const UNLISTED = { unitViewCount: undefined }

test.each<[Partial<Situation>, refusals: string, ViewKind | undefined]>([
  [{}, '- - -', CLOUD],
  [{ cloudCount: 15, unitViewCount: 5, localCount: 5 }, 't3828 t3576 t3576', CLOUD],
  [{ cloudCount: undefined }, 't959 - -', CLOUD],
  [{ isStorageLoading: true }, 't3802 - -', UNIT],
  [{ isEmbedded: true, servesOlderUi: true }, 't3883 t3887 -', LOCAL],
  [{ isEmbedded: true, offersUnitViews: false }, 't3883 -', LOCAL],
  [{ isEmbedded: true, ...UNLISTED, localCount: undefined }, 't3883 t3576 -', undefined],
  [{ ...UNLISTED, softwareVersion: '3.9.9' }, '- t3868 -', CLOUD],
  [{ ...UNLISTED, isHM60A: false }, '- t3850 -', CLOUD],
  [{ ...UNLISTED, hasListingFailed: true, softwareVersion: '4.1.2' }, '- t3818 -', CLOUD],
])('with %o the kinds are refused as %s', (changes, refusals, initialKind) => {
  const situation = { ...ONE_PLACE_EACH, ...changes }
  const options = listKindOptions(situation)
  // A kind that is not offered adds no entry, so 't3883 -' stands for two options, not three.
  expect(options.map(({ refusal = '-' }) => refusal).join(' ')).toBe(refusals)
  expect(findInitialKind(situation)).toBe(initialKind)
})
