/*
 * Drives a layout wizard from its Back and Next buttons, for refrigeration and HVAC alike. The
 * place of the current step in the list from `flowOf` decides what a press does: leave, move one
 * step, ask first, or open the finish dialog. Going forward reads the state through `getLayout`
 * and may be stopped by a notice. The finish dialog gets `hasUnitChanged` and `configure` as
 * callbacks, and both read the collected state when they are called, not when they are handed
 * over.
 */
import { useTranslation } from 'react-i18next'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useModal } from '@/runtime/modals/useModal'
import { configureDevices, configureHvacDevices, type LayoutTarget } from '@/unit/layout/commands'
import { getRowsInUse } from '@/unit/layout/discovery'
import { isPackRow } from '@/unit/layout/layoutRow'
import { RefrigLayoutStep } from '@/unit/menus/enumerations'
import { ERROR_NOTICE } from '../window/useFailureNotice'
import { WizardButtons } from '../window/WizardButtons'
import { WizardConfirmationModal } from '../window/WizardConfirmationModal'
import { flowOf, Position } from './flows'
import { LayoutFinishDialog } from './LayoutFinishDialog'
import { EMPTY_LAYOUT, type LayoutState, useRefriglayout } from './RefrigLayoutProvider'
import { useScanFetch } from './useScanFetch'

interface LayoutNavigationProps {
  /** Asks whether to close the wizard. */
  onCancel: () => void
  /**
   * Goes to the finish dialog; nothing here calls it.
   */
  handleOnFinish: () => void
}

export function LayoutNavigation({ onCancel, handleOnFinish }: LayoutNavigationProps) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const layout = useRefriglayout()
  const { unit, isHvac, isWriting, scan, refusals, getLayout, update } = layout
  const fetchScan = useScanFetch()
  const { steps, testIds } = flowOf(isHvac)
  // The buttons go by this index and not by the name of the step, so the order of `steps` has to
  // agree with the values of `Position`.
  const position = steps.indexOf(layout.step)
  const isLast = position === steps.length - 1

  // The scan, the tables and the model list go, while `page` and `refusals` stay. Back on the
  // discovery step the scan is null, so Next is disabled until there is a new one.
  const startAgain = () => update({ ...EMPTY_LAYOUT, step: steps[position - 1] })
  const [askToStartAgain] = useModal(WizardConfirmationModal, {
    title: t('t596'),
    text: t('t3379'),
    subText: t('t3380'),
    handleOnOkClick: startAgain,
  })
  const [finish] = useModal(LayoutFinishDialog, {
    ...{ unit, isHvac, hasUnitChanged, configure, handleOnFinish },
  })

  // The stored scan is read after the new one has arrived. A scan that fails rejects this promise,
  // so the caller has to deal with it.
  async function hasUnitChanged() {
    const { contents } = await fetchScan()
    return contents !== getLayout().scan?.contents
  }

  function configure(target: LayoutTarget) {
    const { hvacDeviceTypeModelList: models, hvacFinalTableData, ...refrig } = getLayout()
    // The model list picks the command, not `isHvac`. Next waits for that list on the last HVAC
    // step; without the wait an HVAC layout could end up in the refrigeration command below.
    if (models) return configureHvacDevices(target, hvacFinalTableData, models)
    const [url, user, unit] = target
    return configureDevices({
      ...{ url, user, unit, t },
      refrigLayoutFinalTableData: refrig.discoveryTableData,
      compressorControlData: refrig.compressorControlData,
    })
  }

  // Leaving the first edit step asks, since the edited tables are lost. The later steps change
  // only `step`, so their edits are still there on the way forward.
  function goBack() {
    if (position === Position.NETWORK) onCancel()
    else if (position === Position.DISCOVERY) startAgain()
    else if (position === Position.FIRST_EDIT) askToStartAgain()
    else update({ step: steps[position - 1] })
  }

  function goOn() {
    // The press has only just made a cell hand its text on.
    const state = getLayout()
    // That was an address that is now unset. Nobody has seen it so, and Finish would send it.
    if (state.refusals > refusals) return
    // `refusals` is the count last drawn and `state.refusals` the count now. With 2 drawn and 3
    // now the press has stopped above; once 3 is drawn, a second press gets this far.
    const obstacle = isLast ? findNothingToSend(state) : checkPacks(state)
    if (obstacle) return showError(obstacle.text, { ...ERROR_NOTICE, testId: obstacle.testId })
    if (isLast) return finish()
    // Step and rows go into one update, so that the first edit step is not drawn without its rows.
    // On other steps the spread `false` adds nothing.
    update({ step: steps[position + 1], ...(position === Position.DISCOVERY && takeRows(state)) })
  }

  // HVAC is judged by its flat table and refrigeration by its tree. No result means that there is
  // something to send.
  function findNothingToSend({ hvacFinalTableData, compressorControlData }: LayoutState) {
    const devices = isHvac ? hvacFinalTableData : compressorControlData
    if (devices.length === 0) return { text: 't3381', testId: testIds.nothingToSend }
  }

  // Without a scan the layout would be empty, and Finish would wipe the plant.
  const isWaiting =
    (position === Position.DISCOVERY && !scan) ||
    (isLast && isHvac && !layout.hvacDeviceTypeModelList)
  return (
    <WizardButtons
      back={{
        text: t(position === Position.NETWORK ? 't45' : 't710'),
        testId: testIds.back,
        disabled: isWriting,
        onClick: goBack,
      }}
      next={{
        text: t(isLast ? 't430' : 't118'),
        testId: testIds.next,
        disabled: isWriting || isWaiting,
        // A cell is left by the click itself, so that `goOn` learns what came of its text. A network
        // line is left before, since its question takes the place of the click.
        onMouseDown: (event) => position >= Position.FIRST_EDIT && event.preventDefault(),
        onClick: goOn,
      }}
    />
  )
}

/**
 * Starts the editable table from the rows of the scan. Only a scan with `caseTypes` brings
 * constraints along, and without a scan the patch is empty and changes nothing.
 */
function takeRows({ scan, isOfflineProgramming }: LayoutState): Partial<LayoutState> {
  if (!scan) return {}
  const discoveryTableData = getRowsInUse(scan.discoveryTableData, isOfflineProgramming)
  if (!('caseTypes' in scan)) return { discoveryTableData }
  return { discoveryTableData, deviceConstraintsData: scan.deviceConstraintsData }
}

/**
 * Lets every step but the compressors pass. The empty list needs its own check, because `some` is
 * false for it. Packs with `num_sg` 2 and 0 give the second notice, as one zero is enough.
 */
function checkPacks({ step, discoveryTableData }: LayoutState) {
  if (step !== RefrigLayoutStep.COMPRESSORS) return
  const packs = discoveryTableData.filter(isPackRow)
  if (packs.length === 0) return { text: 't790', testId: 'refrigiration-compressor-notification' }
  if (packs.some(({ num_sg }) => num_sg === 0)) {
    return { text: 't3363', testId: 'refrigiration-deviceCompressor-notification' }
  }
}
