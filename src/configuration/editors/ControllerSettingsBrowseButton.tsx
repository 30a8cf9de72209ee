import { useTranslation } from 'react-i18next'
import { useFilePicker } from '@/design/components/forms/useFilePicker'
import { ControlLine } from '../rows/rowLayout'
import type { EditorProps } from '../rows/rowTypes'
import { RowButton } from './RowButton'

/** Lets the user pick a file of controller settings, and hands it to the wizard. */
export function ControllerSettingsBrowseButton(props: EditorProps) {
  const { item, htmlId, isCopyWizard, handleBrowse } = props
  const { t } = useTranslation()
  const picker = useFilePicker({
    accept: isCopyWizard ? '.cfz' : undefined,
    onPick: ([file]) => handleBrowse?.(file, item),
  })
  return (
    <ControlLine>
      <RowButton id={htmlId} onClick={picker.open}>
        {t('t834')}
      </RowButton>
      {picker.input}
    </ControlLine>
  )
}
