/*
 * Puts the provider around the window, so that the buttons and the pages work on one shared state.
 * Cancelling goes through the window's `askToClose`, while finishing calls `onClose` directly.
 */
import { useTranslation } from 'react-i18next'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useReachedUnit } from '@/runtime/site/useReachedUnit'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { WizardWindow } from '../window/WizardWindow'
import { flowOf } from './flows'
import { LayoutNavigation } from './LayoutNavigation'
import { LayoutSteps } from './LayoutSteps'
import { RefrigLayoutProvider } from './RefrigLayoutProvider'

interface LayoutWizardProps extends ModalProps {
  unit: UnitRecord
  isHvac: boolean
}

/** Lays out a unit's refrigeration or HVAC plant from a scan of its networks. */
export function LayoutWizard({ isHvac, onClose, ...props }: LayoutWizardProps) {
  const { t } = useTranslation()
  // Provider and window both get the unit from this hook, not the one in the props.
  const unit = useReachedUnit(props.unit)
  const { texts, testIds } = flowOf(isHvac)
  // `closesOnOverlayClick` is set for HVAC only, so a click beside the refrigeration window does
  // not close it.
  return (
    <RefrigLayoutProvider {...{ unit, isHvac }}>
      <WizardWindow
        {...{ unit, onClose }}
        title={t('t501')}
        description={t(texts.description)}
        testId={testIds.window}
        closesOnOverlayClick={isHvac}
        actions={(askToClose) => (
          <LayoutNavigation onCancel={askToClose} handleOnFinish={onClose} />
        )}
      >
        <LayoutSteps />
      </WizardWindow>
    </RefrigLayoutProvider>
  )
}
