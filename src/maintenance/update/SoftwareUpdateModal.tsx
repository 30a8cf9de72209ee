import { BusyDialog } from '@/runtime/modals/BusyDialog'
import { useSessionKeepAlive } from '@/runtime/session/keepAlive'
import { isG08Unit } from '@/runtime/site/siteEntries'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useRereadInstalledVersions } from '@/runtime/updates/useSoftwareVersions'
import type { UnitRecord } from '@/unit/site/unitRecord'
import type { UpdateType } from '@/unit/updates/updateTypes'
import { SoftwareUpdateStepButtons } from './SoftwareUpdateStepButtons'
import { SoftwareUpdateStepContent } from './SoftwareUpdateStepContent'
import { SoftwareUpdateProvider, useSoftwareUpdate } from './state/SoftwareUpdateProvider'
import { listWaitingUnits } from './state/wizardState'

export interface SoftwareUpdateModalProps {
  onClose: () => void
  /** The unit that the page shows. */
  unit: UnitRecord
  updateType?: UpdateType
  isHM60?: boolean
}

export function SoftwareUpdateModal(props: SoftwareUpdateModalProps) {
  const { onClose, updateType, isHM60, unit: shownUnit } = props
  const { units } = useUnit()
  useSessionKeepAlive()
  return (
    <SoftwareUpdateProvider
      type={updateType}
      resetCallBack={onClose}
      {...{ units, isHM60, shownUnit }}
    >
      <WaitingUnits />
      <Frame />
    </SoftwareUpdateProvider>
  )
}

/** The polls let the session of the shown unit end, and a run may reach a unit after an hour. */
function WaitingUnits() {
  const { shownUnit, ...run } = useSoftwareUpdate()
  return listWaitingUnits(run, shownUnit).map((unit) => (
    <SessionKeepAlive key={unit.unit_addr} unit={unit} />
  ))
}

function SessionKeepAlive({ unit }: { unit: UnitRecord }) {
  useSessionKeepAlive(unit)
  return null
}

const BODY = { display: 'flex', flexDirection: 'column', padding: 0, overflow: 'hidden' } as const

function Frame() {
  const { title, isResetDisabled, reset, stepNumber, totalStepsNumber, selectedUnits } =
    useSoftwareUpdate()
  const rereadVersions = useRereadInstalledVersions()
  const { dispatch } = useUnit()

  function close() {
    // Unlike "Finish", this leaves the page behind the wizard as it was.
    if (stepNumber === totalStepsNumber) {
      rereadVersions()
      // An older unit tells its version in its record only.
      if (selectedUnits.some(isG08Unit)) dispatch({ type: 'RECONNECT' })
    }
    reset()
  }

  return (
    <BusyDialog
      testId="settings-software-update-modal"
      title={title}
      onDismiss={isResetDisabled ? undefined : close}
      fillsPhone
      // One size for all steps, so that the close button and the buttons keep their places.
      style={{ content: { width: '90%', maxWidth: 700, height: 700 } }}
      styles={{ contentContainer: BODY, actionsContainer: { padding: 0 } }}
      actions={<SoftwareUpdateStepButtons />}
    >
      <SoftwareUpdateStepContent />
    </BusyDialog>
  )
}
