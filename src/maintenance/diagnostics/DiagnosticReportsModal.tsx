import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { ControlledCheckbox } from '@/design/foundation/inputs/Checkbox'
import { Modal } from '@/design/foundation/modal/Modal'
import { styled } from '@/design/foundation/styling/styled'
import { BUTTON_SPINNER } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { TiledUnits } from '@/runtime/site/TiledUnits'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { UnitRecord } from '@/unit/site/unitRecord'
import {
  getEntryAddress,
  getEntryLabel,
  isUnit,
  type SiteEntry,
  useSiteEntries,
} from '../siteEntries'
import { useDebugLogExport } from './useDebugLogExport'

const BUTTON = { height: 44, py: 0, keepsFocus: true }

/** Saves the debug logs of several units. Closing it ends no export, and a failure is still told. */
export function DiagnosticReportsModal({ isOpen, onClose }: ModalProps) {
  const { t } = useTranslation()
  const { units } = useUnit()
  const { entries } = useSiteEntries()
  const [selectedUnits, setSelectedUnits] = useState(units)
  const { exportFrom, isExporting } = useDebugLogExport()

  return (
    <Modal
      {...{ isOpen, onClose }}
      testId="diagnostic-reports-modal"
      fillsPhone
      shouldCloseOnOverlayClick={false}
      style={{ content: { width: 500 } }}
      styles={{ contentContainer: { flex: ['1 1 auto', '0 1 480px'] } }}
      header={
        <Modal.Header
          testId="diagnostic-reports-modal-header"
          title={t('t3130')}
          icon={{ glyph: ICON.DIAGNOSTIC, size: 32 }}
        />
      }
      actionButtons={[
        { ...BUTTON, variant: 'tertiary', children: t('t108'), onClick: onClose },
        {
          ...BUTTON,
          variant: 'primary',
          children: t('t2214'),
          frontComponent: isExporting && BUTTON_SPINNER,
          disabled: isExporting || selectedUnits.length === 0,
          onClick: () => exportFrom(selectedUnits),
        },
      ]}
    >
      <DiagnosticReportsUnitList {...{ entries, selectedUnits, setSelectedUnits }} />
    </Modal>
  )
}

interface UnitListProps {
  entries: SiteEntry[]
  selectedUnits: UnitRecord[]
  setSelectedUnits: (units: UnitRecord[]) => void
}

function DiagnosticReportsUnitList({ entries, selectedUnits, setSelectedUnits }: UnitListProps) {
  const { t } = useTranslation()

  function drawEntry(entry: SiteEntry) {
    const isLoaded = isUnit(entry)
    const id = getEntryAddress(entry)
    const others = selectedUnits.filter(({ unit_addr }) => unit_addr !== id)
    const isSelected = isLoaded && others.length < selectedUnits.length
    return (
      <Line data-testid={`diagnosticReport-${id}-label`} $isDisabled={!isLoaded}>
        <ControlledCheckbox
          id={id}
          testId={`diagnosticReport-${id}-checkbox`}
          checked={isSelected}
          disabled={!isLoaded}
          onChange={() => isLoaded && setSelectedUnits(isSelected ? others : [...others, entry])}
        />
        {getEntryLabel(entry)}
      </Line>
    )
  }

  return <TiledUnits title={t('t3131')} units={entries} content={drawEntry} styles={LIST_STYLES} />
}

// The dialog scrolls. A list that did so too would cut off the shadows of its tiles.
const LIST_STYLES = { list: { maxHeight: 'none', overflow: 'visible' } }

const Line = styled('label')<{ $isDisabled: boolean }>`
  display: flex;
  flex: 1;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.sm}px;
  min-height: 32px;
  color: ${({ theme, $isDisabled }) => theme.palette.text[$isDisabled ? 'disabled' : 'primary']};
  cursor: ${({ $isDisabled }) => ($isDisabled ? 'not-allowed' : 'pointer')};
`
