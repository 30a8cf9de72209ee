import { use, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import {
  type DynListLabel,
  formatDynListLabels,
  parseDynListLabels,
} from '../description/labelLists'
import { TextField } from '../fields/BoundFields'
import { Controls, FieldLine } from '../fields/layout'
import { RemoveButton, RowList, type RowProps } from '../fields/RowList'
import { IsSubmitting } from '../fields/useEditor'
import { useField } from '../fields/useField'
import { DynListLabelsModal } from './DynListLabelsModal'
import { useFollowRemoval } from './references'

export function LabelListFields() {
  const { t } = useTranslation()
  return (
    <RowList
      name="dynlists"
      Row={LabelListRow}
      rowLabel={t('t3252')}
      addText="Label List"
      newRow={{ name: '', list: '' }}
      onRemoved={useFollowRemoval('parameters', 'dynlistIndex')}
    />
  )
}

function LabelListRow({ path, onRemove }: RowProps) {
  const { t } = useTranslation()
  const isSubmitting = use(IsSubmitting)
  const [editedLabels, setEditedLabels] = useState<DynListLabel[]>()
  const list = useField<string>(`${path}.list`)

  function apply(labels: DynListLabel[]) {
    list.change(formatDynListLabels(labels))
    setEditedLabels(undefined)
  }

  return (
    <FieldLine>
      <TextField name={`${path}.name`} placeholder={t('t76')} span={2} />
      <TextField name={`${path}.list`} label="Labels" span={4} readOnly />
      <Controls>
        <Button
          variant="secondary"
          small
          iconProps={{ glyph: ICON.PENCIL }}
          disabled={isSubmitting}
          onClick={() => setEditedLabels(parseDynListLabels(list.value))}
        >
          Edit
        </Button>
        <RemoveButton onRemove={onRemove} />
      </Controls>
      {editedLabels && (
        <DynListLabelsModal
          labels={editedLabels}
          onLabelsUpdated={apply}
          onClose={() => setEditedLabels(undefined)}
        />
      )}
    </FieldLine>
  )
}
