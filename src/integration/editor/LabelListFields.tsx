/*
 * Edits the `dynlists` rows, whose labels are held as one text each. That text is read-only in the
 * row: the Edit button sends the field's path up through the EditLabels context, LabelListFields
 * parses the text for the dialog, and the edited labels are formatted back into the same field.
 */
import { createContext, use, useState } from 'react'
import { useFormContext } from 'react-hook-form'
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
import { useSetField } from '../fields/useField'
import { DynListLabelsModal } from './DynListLabelsModal'
import { useFollowRemoval } from './references'

/** The dialog belongs to the list: its row may leave the page, as when a phone is turned. */
const EditLabels = createContext((_field: string) => {})

export function LabelListFields() {
  const { t } = useTranslation()
  const { getValues } = useFormContext()
  const setField = useSetField()
  // The path of the text being edited, such as "dynlists.2.list". The empty text means that no
  // dialog is open.
  const [editedField, setEditedField] = useState('')
  const close = () => setEditedField('')

  // Emptying the path takes the dialog off the page, so the next Edit mounts a new one that starts
  // from the text written here.
  function apply(labels: DynListLabel[]) {
    setField(editedField, formatDynListLabels(labels))
    close()
  }

  return (
    <EditLabels value={setEditedField}>
      <RowList
        name="dynlists"
        Row={LabelListRow}
        rowLabel={t('t3252')}
        addText="Label List"
        newRow={{ name: '', list: '' }}
        estimatedRowHeight={75}
        onRemoved={useFollowRemoval('parameters', 'dynlistIndex')}
      />
      {editedField && (
        <DynListLabelsModal
          labels={parseDynListLabels(getValues(editedField))}
          onLabelsUpdated={apply}
          onClose={close}
        />
      )}
    </EditLabels>
  )
}

function LabelListRow({ path, onRemove }: RowProps) {
  const { t } = useTranslation()
  const isSubmitting = use(IsSubmitting)
  // Within the list this is the state setter, which keeps its identity, so opening the dialog
  // gives the context no cause to redraw the rows. Without a provider it is the default, which
  // does nothing.
  const editLabels = use(EditLabels)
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
          onClick={() => editLabels(`${path}.list`)}
        >
          Edit
        </Button>
        <RemoveButton onRemove={onRemove} />
      </Controls>
    </FieldLine>
  )
}
