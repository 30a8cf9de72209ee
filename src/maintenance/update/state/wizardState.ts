import type { TooltipPlacement } from '@/design/foundation/feedback/Tooltip'
import type { EdfUploadRecord } from '@/unit/files/packageUpload'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { UpdateType } from '@/unit/updates/updateTypes'
import type { SoftwareUpdateFlow, SoftwareUpdateStepId } from './steps'

export interface StepButton {
  children: string
  variant: 'primary' | 'secondary' | 'tertiary'
  disabled?: boolean
  onClick: () => void
  toolTip?: { message: string; placement?: TooltipPlacement; disableToolTip?: boolean }
}

export interface WizardState {
  updateType: UpdateType
  isHM60: boolean
  flow?: SoftwareUpdateFlow
  step?: SoftwareUpdateStepId
  buttonsByStep: Partial<Record<SoftwareUpdateStepId, readonly StepButton[]>>
  file?: File
  /** The wizard cannot be closed, the page cannot be left, and a reload asks first. */
  isResetDisabled: boolean
  backUpFiles: boolean
  /** By `unit_addr`. No entry is "not chosen yet"; an empty one is the user's choice. */
  selectedEdfFiles: Partial<Record<string, string[]>>
  /** Why a unit failed while the EDF files were chosen, by `unit_addr`. It is sent nothing. */
  edfFailures: Partial<Record<string, string>>
  hm60InstallFiles?: EdfUploadRecord[]
  /** A `DPK` update was given a ".q47" file. */
  isQ47ToHM60A: boolean
  /** In the order of their ticking; from the start of the run in the order of their turns. */
  selectedUnits: UnitRecord[]
  currentUnitUpdate?: UnitRecord
  failedUnitUpdates: UnitRecord[]
  allUnitsUpdated: boolean
}

export function getInitialState(updateType: UpdateType, isHM60: boolean): WizardState {
  return {
    updateType,
    isHM60,
    buttonsByStep: {},
    isResetDisabled: false,
    backUpFiles: updateType !== UpdateType.LPK,
    selectedEdfFiles: {},
    edfFailures: {},
    isQ47ToHM60A: false,
    selectedUnits: [],
    failedUnitUpdates: [],
    allUnitsUpdated: false,
  }
}

type Change = (state: WizardState) => Partial<WizardState> | undefined

/** Every change of a run may be asked for twice, by a double click or a repeated effect. */
export function createOperations(change: (change: Change) => void) {
  const setter =
    <Field extends keyof WizardState>(field: Field) =>
    (value: WizardState[Field]) =>
      change((state) => (state[field] === value ? undefined : { [field]: value }))

  return {
    setStep: setter('step'),
    setFile: setter('file'),
    setResetDisabled: setter('isResetDisabled'),
    setBackUpFiles: setter('backUpFiles'),
    setEdfFailures: setter('edfFailures'),
    setHm60InstallFiles: setter('hm60InstallFiles'),
    setIsQ47ToHM60A: setter('isQ47ToHM60A'),
    setSelectedUnits: setter('selectedUnits'),

    /** Enters the flow's first step; without a flow, goes back to the choice of the method. */
    setFlow: (flow?: SoftwareUpdateFlow) => change(() => ({ flow, step: flow && `${flow}-1` })),

    setButtons: (buttons: readonly StepButton[]) =>
      change(({ step }) => ({ buttonsByStep: step ? { [step]: buttons } : {} })),

    setSelectedEdfFilesForUnit: (unitAddr: string, names: string[]) =>
      change((state) => ({ selectedEdfFiles: { ...state.selectedEdfFiles, [unitAddr]: names } })),

    onSelectedUnitsChanged: (unit: UnitRecord, checked: boolean) =>
      change(({ selectedUnits }) => {
        const others = selectedUnits.filter((other) => !isSameUnit(other, unit))
        const isNew = checked && others.length === selectedUnits.length
        return { selectedUnits: isNew ? [...others, unit] : others }
      }),

    /** The unit that was ticked last goes first. */
    startRun: () =>
      change((state) => {
        if (state.currentUnitUpdate || state.allUnitsUpdated) return
        const selectedUnits = [...state.selectedUnits].reverse()
        return { selectedUnits, currentUnitUpdate: selectedUnits[0] }
      }),

    /** Gives the turn to the unit after `finished`, unless the run has moved on already. */
    setNextUnitUpdate: (finished: UnitRecord) =>
      change(({ selectedUnits, currentUnitUpdate }) => {
        if (!isSameUnit(finished, currentUnitUpdate)) return
        const next =
          selectedUnits[selectedUnits.findIndex((unit) => isSameUnit(unit, finished)) + 1]
        return { currentUnitUpdate: next, allUnitsUpdated: !next }
      }),

    /** The run stays with the failed unit until the user lets it go on. */
    addFailedUnitUpdate: (failed: UnitRecord) =>
      change(({ failedUnitUpdates }) =>
        failedUnitUpdates.some((unit) => isSameUnit(unit, failed))
          ? undefined
          : { failedUnitUpdates: [...failedUnitUpdates, failed] },
      ),
  }
}

export function isLastUnitUpdate(state: WizardState): boolean {
  return state.allUnitsUpdated || isSameUnit(state.currentUnitUpdate, state.selectedUnits.at(-1))
}

/** The units that the run has yet to reach, and the shown one unless its turn has come. */
export function listWaitingUnits(
  { selectedUnits, currentUnitUpdate, allUnitsUpdated }: WizardState,
  shownUnit: UnitRecord,
): UnitRecord[] {
  const turn = selectedUnits.findIndex((unit) => isSameUnit(unit, currentUnitUpdate))
  const reached = allUnitsUpdated ? selectedUnits : selectedUnits.slice(0, turn + 1)
  const others = selectedUnits.filter((unit) => !isSameUnit(unit, shownUnit))
  return [shownUnit, ...others].filter((unit) => !reached.some((each) => isSameUnit(each, unit)))
}

export function isSameUnit(first?: UnitRecord, second?: UnitRecord): boolean {
  return first !== undefined && first.unit_addr === second?.unit_addr
}
