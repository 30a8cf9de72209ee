import { describe, expect, test } from 'vitest'
import type { XmlRecord } from '../wire/parseXml'
import {
  addStagingSteps,
  decodeStagingPattern,
  encodeStagingSteps,
  normalizePatternReply,
  type StagingPatternRow,
  toggleCompressor,
  toggleUnloader,
  toStagingPattern,
} from './stagingPattern'

/** As the parser gives it: what occurs once is not a list. */
function replyOf(compressors: [capacity: number, ...unloaders: number[]][], steps: unknown[]) {
  const parsed = <Item>(list: Item[]) => (list.length > 1 ? list : list[0])
  const comp = compressors.map(([capacity, ...shares]) => ({
    capacity: String(capacity),
    t_unld: String(shares.length),
    unld_pct: parsed(shares.map(String)),
  }))
  const counts = { t_comp: String(comp.length), t_step: String(steps.length) }
  return { ...counts, comp: parsed(comp), ptrn: parsed(steps.map(String)) } as XmlRecord
}

const decode = (reply: XmlRecord) => decodeStagingPattern(toStagingPattern(reply))
const capacitiesOf = (steps: StagingPatternRow[]) => steps.map(({ capacity }) => capacity)

describe('capacity', () => {
  test.for<[string, Parameters<typeof replyOf>[0], unknown[], number[]]>([
    ['unloaders that are off take their share', [[10, 25, 25]], [1, 3, 5, 7], [5, 7.5, 7.5, 10]],
    ['unloaders do nothing without their compressor', [[10, 25, 25]], [6], [0]],
    ['bits run on from one compressor to the next', [[10, 50], [4]], [1, 3, 4, 7], [5, 10, 4, 14]],
    ['what is no positive number runs nothing', [[10]], [0, -1, 'x', ''], [0, 0, 0, 0]],
    ['a sum shows no binary dust', [[1.1], [2.2]], [3], [3.3]],
    [
      'halves round as their binary form falls',
      [[0.15], [0.25], [7.45], [12.35], [12.36]],
      [1, 2, 4, 8, 16],
      [0.2, 0.2, 7.4, 12.3, 12.4],
    ],
  ])('%s', ([, compressors, steps, capacities]) => {
    expect(capacitiesOf(decode(replyOf(compressors, steps)))).toEqual(capacities)
  })

  test('a compressor whose unloaders lack a share counts as 0, and keeps its bits', () => {
    const comp = { capacity: '10', t_unld: '2', unld_pct: '25' }
    const steps = decode({ t_comp: '1', t_step: '1', comp, ptrn: '7' })
    expect([capacitiesOf(steps), encodeStagingSteps(steps, 1)]).toEqual([[0], [7n]])
  })
})

test.for([8, 12])('the bits of %d compressors with four unloaders all come back', (count) => {
  const top = 2n ** BigInt(5 * count - 1)
  const patterns = [0n, 2n ** 31n, 2n ** 32n + 5n, top + 1n, 2n * top - 1n]
  const steps = decode(replyOf(Array(count).fill([10, 20, 20, 20, 20]), patterns))
  expect(encodeStagingSteps(steps, 5)).toEqual(patterns)
  expect(encodeStagingSteps(steps, 2)).toEqual(patterns.slice(0, 2))
  expect(steps).toHaveLength(5)
})

test.for<[string, XmlRecord]>([
  ['the number of steps', { t_step: undefined }],
  ['one of its steps', { t_step: '2' }],
  ['a place for each pattern', { ptrn: ['1', '1'] }],
  ['a compressor', { t_comp: '3' }],
  ['a number of unloaders', { t_comp: '1', comp: { capacity: '10' } }],
])('a reply without %s is refused', ([, fault]) => {
  expect(() => toStagingPattern({ ...replyOf([[10], [20]], [1]), ...fault })).toThrow()
})

test('a group without a pattern starts with two idle steps, and grows by idle ones', () => {
  const pattern = normalizePatternReply(toStagingPattern(replyOf([[10]], [])))
  const started = toggleCompressor(1, 0, decodeStagingPattern(pattern))
  const grown = addStagingSteps(pattern, 11, started)

  expect(capacitiesOf(started)).toEqual([0, 10])
  expect(capacitiesOf(grown)).toEqual([0, 10, ...Array(9).fill(0)])
  expect(grown.slice(9).map(({ textCount }) => textCount)).toEqual(['#09', '#10'])
  expect(addStagingSteps(pattern, 1, grown)).toEqual(grown)
})

// From the left: unloaders 4 to 1, the compressor, and the bit of the compressor before it.
test.for<[string, number, number | undefined, number]>([
  ['an unloader starts those below it and the compressor', 0b0000_0_1, 2, 0b0111_1_1],
  ['an unloader stops those above it', 0b0111_1_1, 1, 0b0001_1_1],
  ['starting an unloader mends a broken ladder', 0b1000_1_0, 1, 0b0011_1_0],
  ['stopping one leaves those below as they are', 0b1110_1_0, 2, 0b0010_1_0],
  ['a compressor stops with its unloaders', 0b0111_1_1, undefined, 0b0000_0_1],
  ['a compressor starts without them', 0b0000_0_0, undefined, 0b0000_1_0],
])('%s', ([, before, unloader, after]) => {
  const steps = decode(replyOf([[5], [40, 10, 10, 10, 10]], [before, before, after]))
  const changed =
    unloader === undefined ? toggleCompressor(1, 1, steps) : toggleUnloader(1, 1, unloader, steps)
  expect(encodeStagingSteps(changed, 2).map(Number)).toEqual([before, after])
  expect(changed[1]?.capacity).toBe(steps[2]?.capacity)
})
