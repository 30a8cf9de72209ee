import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { BusyDialog } from '@/runtime/modals/BusyDialog'
import { useSessionKeepAlive } from '@/runtime/session/keepAlive'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useRereadInstalledVersions } from '@/runtime/updates/useSoftwareVersions'
import type { UpdateType } from '@/unit/updates/updateTypes'
import { SoftwareUpdateStepButtons } from './SoftwareUpdateStepButtons'
import { SoftwareUpdateStepContent } from './SoftwareUpdateStepContent'
import { SoftwareUpdateProvider, useSoftwareUpdate } from './state/SoftwareUpdateProvider'

export interface SoftwareUpdateModalProps {
  onClose: () => void
  updateType?: UpdateType
  isHM60?: boolean
}

export function SoftwareUpdateModal({ onClose, updateType, isHM60 }: SoftwareUpdateModalProps) {
  const { units } = useUnit()
  useSessionKeepAlive()
  return (
    <SoftwareUpdateProvider type={updateType} resetCallBack={onClose} {...{ units, isHM60 }}>
      <Frame />
    </SoftwareUpdateProvider>
  )
}

const BODY = { display: 'flex', flexDirection: 'column', padding: 0, overflow: 'hidden' } as const

function Frame() {
  const { title, isResetDisabled, reset, stepNumber, totalStepsNumber } = useSoftwareUpdate()
  const isExtraSmall = useIsExtraSmall()
  const rereadVersions = useRereadInstalledVersions()

  function close() {
    // Unlike "Finish", this leaves the page behind the wizard as it was.
    if (stepNumber === totalStepsNumber) rereadVersions()
    reset()
  }

  return (
    <BusyDialog
      testId="settings-software-update-modal"
      title={title}
      onDismiss={isResetDisabled ? undefined : close}
      fullPageSize={isExtraSmall}
      // One size for all steps, so that the close button and the buttons keep their places.
      style={isExtraSmall ? undefined : { content: { width: '90%', maxWidth: 700, height: 700 } }}
      styles={{ contentContainer: BODY, actionsContainer: { padding: 0 } }}
      actions={<SoftwareUpdateStepButtons />}
    >
      <SoftwareUpdateStepContent />
    </BusyDialog>
  )
}
