import { useTranslation } from 'react-i18next'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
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
export function LayoutWizard({ unit, isHvac, onClose }: LayoutWizardProps) {
  const { t } = useTranslation()
  const { texts, testIds } = flowOf(isHvac)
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
