/*
 * Leads from the choice of a unit through a running export to its end, and never back. The stage
 * decides the content, the buttons and the ways to close. Starting mounts the progress view, which
 * begins the export by itself and reports its end, good or bad, through a callback that brings the
 * closing button.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ButtonProps } from '@/design/foundation/buttons/Button'
import { Modal } from '@/design/foundation/modal/Modal'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useCloseOnBack } from '@/runtime/modals/useCloseOnBack'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { UnitRadioList } from '../UnitRadioList'
import { ExportDatabaseProgress } from './ExportDatabaseProgress'

type Stage = 'choosing' | 'running' | 'finished'

interface ExportDatabaseModalProps extends ModalProps {
  /** The one that is chosen at first. */
  unit: UnitRecord
}

/** Saves the database of one unit. Once started, only its own button closes it, at the end. */
export function ExportDatabaseModal({ isOpen, onClose, ...props }: ExportDatabaseModalProps) {
  const { t } = useTranslation()
  const { getFirstValidUrl } = useUnit()
  // The prop gives only the first value. A later change of it does not undo what the user has
  // chosen.
  const [unit, setUnit] = useState(props.unit)
  const [stage, setStage] = useState<Stage>('choosing')
  // Running and finished share one branch below, so the progress view stays mounted between them.
  // A remount would start a second export.
  const isChoosing = stage === 'choosing'
  // Only the running stage asks for the hold. The line below likewise takes the close callback
  // away from going back while the export runs.
  useLeaveGuard(stage === 'running' && 'hold')
  useCloseOnBack(stage === 'running' ? undefined : onClose)

  // From here on the unit is fixed, because the list that could change it is no longer shown.
  const start = () => setStage('running')
  const buttons: Record<Stage, ButtonProps[] | undefined> = {
    choosing: [
      { children: t('t45'), variant: 'tertiary', onClick: onClose },
      { children: t('t2269'), variant: 'primary', onClick: start },
    ],
    running: undefined,
    finished: [{ children: t('t721'), variant: 'primary', onClick: onClose }],
  }

  return (
    <Modal
      isOpen={isOpen}
      testId="export-db-modal"
      onClose={isChoosing ? onClose : undefined}
      styles={{ contentContainer: { boxSizing: 'border-box', minWidth: [320, 480] } }}
      header={
        <Modal.Header
          title={t('t2268')}
          testId="export-db-modal-header"
          showCloseButton={isChoosing}
        />
      }
      actionButtons={buttons[stage]}
    >
      {isChoosing ? (
        <UnitRadioList
          selected={unit}
          onSelect={setUnit}
          testId="export-database-units-radioGroup"
        />
      ) : (
        <ExportDatabaseProgress
          unit={unit}
          url={getFirstValidUrl(unit)}
          onFinished={() => setStage('finished')}
        />
      )}
    </Modal>
  )
}
