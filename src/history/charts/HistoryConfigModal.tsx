import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { styled } from '@/design/foundation/styling/styled'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { DateFormat } from '@/unit/site/preferences'
import type { HistoryFormats } from '../state/drawing'

interface HistoryConfigModalProps extends ModalProps {
  formats: HistoryFormats
  onFormatChange: (formats: HistoryFormats) => void
}

const { MMDDYY, MMDDYYYY, DDMMYY, DDMMYYYY } = DateFormat

// biome-ignore format: a table reads best with one row to a line
const HISTORY_VIEW_SETTINGS: [keyof HistoryFormats, label: string, [value: string, label?: string][]][] = [
  ['dateFormat', 't566', [[MMDDYY], [MMDDYYYY], [DDMMYY], [DDMMYYYY]]],
  ['timeFormat', 't565', [['0', '12 Hour'], ['1', '24 Hour']]],
  ['pressure', 't567', [['1', 'PSI'], ['2', 'Bar']]],
  ['temperature', 't123', [['4', '°C'], ['3', '°F']]],
  ['light', 't568', [['5', '%'], ['20', 'Footcandles'], ['25', 'Lux']]],
]

export function HistoryConfigModal(props: HistoryConfigModalProps) {
  const { isOpen, onClose, formats, onFormatChange } = props
  const { t } = useTranslation()
  const [chosen, setChosen] = useState(formats)

  function apply() {
    onFormatChange(chosen)
    onClose()
  }

  return (
    <Modal
      {...{ isOpen, onClose }}
      testId="history-page-config-modal"
      header={<Modal.Header testId="history-page-config-modal-header" title={t('t335')} />}
      actionButtons={[
        { variant: 'secondary', children: t('t45'), onClick: onClose },
        { variant: 'primary', children: t('t44'), onClick: apply },
      ]}
    >
      <Fields>
        {HISTORY_VIEW_SETTINGS.map(([name, labelKey, choices]) => {
          const options = choices.map(([value, label = value]) => ({ value, label }))
          return (
            <SelectInput
              key={name}
              {...{ name, options }}
              testId={`history-modal-${name}-selectInput`}
              label={t(labelKey)}
              value={options.find(({ value }) => value === chosen[name]) ?? null}
              onChange={(option) => option && setChosen({ ...chosen, [name]: option.value })}
            />
          )
        })}
      </Fields>
    </Modal>
  )
}

const Fields = styled('div')`
  display: grid;
  gap: ${({ theme }) => theme.spacing.sm}px;
  min-width: min(320px, 70vw);
`
