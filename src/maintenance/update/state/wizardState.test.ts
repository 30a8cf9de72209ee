import { expect, test } from 'vitest'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { UpdateType } from '@/unit/updates/updateTypes'
import { getNextStep, getStepNumbers, type SoftwareUpdateStepId } from './steps'
import {
  createOperations,
  getInitialState,
  isLastUnitUpdate,
  listWaitingUnits,
} from './wizardState'

const unit = (address: number) => ({ unit_addr: String(address) }) as UnitRecord
const addresses = (units: UnitRecord[]) => units.map(({ unit_addr }) => Number(unit_addr))

function createWizard(...ticked: number[]) {
  const state = getInitialState(UpdateType.SPK, false)
  const operations = createOperations((change) => Object.assign(state, change(state)))
  for (const address of ticked) operations.onSelectedUnitsChanged(unit(address), true)
  return { state, ...operations }
}

test.for([
  [UpdateType.SPK, 'upload', ['upload-1', 'upload-2']],
  [UpdateType.LPK, 'download', ['download-1', 'download-2']],
  [UpdateType.EPK, 'upload', ['upload-1', 'upload-select-1', 'upload-2']],
  [UpdateType.ED3, 'hm60-upload', ['hm60-upload-1', 'hm60-upload-select-1', 'hm60-upload-2']],
] as const)('%s by %s goes through its steps, numbered without a gap', ([type, flow, steps]) => {
  let step: SoftwareUpdateStepId | undefined
  for (const [index, next] of [...steps, undefined].entries()) {
    expect(getStepNumbers(step, type)).toEqual({
      stepNumber: index + 1,
      totalStepsNumber: steps.length + 1,
    })
    step = getNextStep(step, type, flow).nextStep
    expect(step).toBe(next)
  }
})

test('the units take their turns in reverse, each once, though every call comes twice', () => {
  const { state, startRun, setNextUnitUpdate } = createWizard(3, 1, 2)
  const turns: [string, boolean][] = []
  startRun()
  startRun()
  while (state.currentUnitUpdate) {
    const current = state.currentUnitUpdate
    turns.push([current.unit_addr, isLastUnitUpdate(state)])
    setNextUnitUpdate(current)
    setNextUnitUpdate(current)
  }
  startRun()

  expect(turns).toEqual([
    ['2', false],
    ['1', false],
    ['3', true],
  ])
  expect(state).toMatchObject({ allUnitsUpdated: true, currentUnitUpdate: undefined })
  expect(isLastUnitUpdate(state)).toBe(true)
})

test('a unit waits until its turn has come, and the shown one also without a turn', () => {
  for (const [shown, expected] of [
    [1, [[1, 2], [1], [], []]],
    [2, [[2, 1], [1], [], []]],
    [3, [[3, 1, 2], [3, 1], [3], [3]]],
  ] as const) {
    const { state, startRun, setNextUnitUpdate } = createWizard(1, 2)
    const waiting = [addresses(listWaitingUnits(state, unit(shown)))]
    startRun()
    for (const turn of [2, 1]) {
      waiting.push(addresses(listWaitingUnits(state, unit(shown))))
      setNextUnitUpdate(unit(turn))
    }
    waiting.push(addresses(listWaitingUnits(state, unit(shown))))
    expect(waiting, `${shown} is shown`).toEqual(expected)
  }
})

test('a failure is noted once, and keeps the turn with its unit', () => {
  const { state, startRun, addFailedUnitUpdate } = createWizard(1, 2)
  startRun()
  addFailedUnitUpdate(unit(2))
  addFailedUnitUpdate(unit(2))
  expect(addresses(state.failedUnitUpdates)).toEqual([2])
  expect(state.currentUnitUpdate).toEqual(unit(2))
})

test('a unit that is ticked anew goes to the end of the selection', () => {
  const { state, onSelectedUnitsChanged } = createWizard(1, 2, 3)
  onSelectedUnitsChanged(unit(1), false)
  expect(addresses(state.selectedUnits)).toEqual([2, 3])
  onSelectedUnitsChanged(unit(1), true)
  expect(addresses(state.selectedUnits)).toEqual([2, 3, 1])
})
