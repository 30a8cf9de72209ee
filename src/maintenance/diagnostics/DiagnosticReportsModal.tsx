/*
 * Lets the user tick units and saves the debug logs of those that are ticked, which at first is
 * every unit. The state holds addresses only, and the units themselves are looked up in the
 * current list on each render. The dialog stays open once an export has begun, with its button
 * disabled and a spinner in it until the hook reports the end.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Modal } from '@/design/foundation/modal/Modal'
import { BUTTON_SPINNER } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { UnitCheckList } from '@/runtime/site/UnitCheckList'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useDebugLogExport } from './useDebugLogExport'

const BUTTON = { height: 44, py: 0, keepsFocus: true }

/** Saves the debug logs of several units. Closing it ends no export, and a failure is still told. */
export function DiagnosticReportsModal({ isOpen, onClose }: ModalProps) {
  const { t } = useTranslation()
  const { units } = useUnit()
  // Filled once at mount. A unit that joins the list later starts without a tick.
  const [ticked, setTicked] = useState(() => units.map(({ unit_addr }) => unit_addr))
  // Keeps the order of the unit list, not that of the ticking, and drops addresses whose unit has
  // gone: ticks on 1 and 2 with only unit 2 left give one unit.
  const selectedUnits = units.filter(({ unit_addr }) => ticked.includes(unit_addr))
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
          // Hands over the units as ticked at the click, so later ticks do not change a running
          // export.
          onClick: () => exportFrom(selectedUnits),
        },
      ]}
    >
      <UnitCheckList
        testId="diagnosticReport"
        ticked={ticked}
        onChange={setTicked}
        tiles={{ title: t('t3131'), styles: LIST_STYLES }}
      />
    </Modal>
  )
}

// The dialog scrolls. A list that did so too would cut off the shadows of its tiles.
const LIST_STYLES = { list: { maxHeight: 'none', overflow: 'visible' } }
