/*
 * Edits the rows of one label list in a form of its own and hands them back as an array when the
 * primary button is clicked. The labels enter through useEditor, RowList draws one
 * DynListLabelFields for each, and apply reads the form's current values for the caller.
 * FormProvider and EditorContext are set anew inside the dialog, so its fields bind to this form
 * and not to the one around it.
 */
import { FormProvider } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { ActionDialog } from '@/runtime/modals/ActionDialog'
import type { DynListLabel } from '../description/labelLists'
import { TextField } from '../fields/BoundFields'
import { FieldLine, SectionHeading } from '../fields/layout'
import { RemoveButton, RowList, type RowProps } from '../fields/RowList'
import { EditorContext, useEditor } from '../fields/useEditor'

interface DynListLabelsModalProps {
  /** Read when the dialog is mounted. */
  labels: DynListLabel[]
  onLabelsUpdated: (labels: DynListLabel[]) => void
  onClose: () => void
}

export function DynListLabelsModal({ labels, onLabelsUpdated, onClose }: DynListLabelsModalProps) {
  const { t } = useTranslation()
  // An editor of its own: what is given up here is no change of the description.
  const { form, parts } = useEditor({ dynListLabels: labels })
  // Does not close the dialog: the owner has to take it off the page in onLabelsUpdated, as
  // LabelListFields does.
  const apply = () => onLabelsUpdated(form.getValues('dynListLabels'))

  return (
    <ActionDialog
      isOpen
      onClose={onClose}
      glyph={ICON.PENCIL}
      title="Edit Labels"
      width={500}
      isBusy={false}
      buttons={[{ variant: 'primary', children: t('t3278'), onClick: apply }]}
      testId="label-list-dialog"
    >
      <FormProvider {...form}>
        <EditorContext value={parts}>
          <SectionHeading>{t('t3246')}</SectionHeading>
          <RowList
            name="dynListLabels"
            Row={DynListLabelFields}
            rowLabel={t('t3246')}
            addText={t('t3266')}
          />
        </EditorContext>
      </FormProvider>
    </ActionDialog>
  )
}

/**
 * RowList gets no newRow here and appends an empty object, so TextField shows the absent name and
 * value as empty texts.
 */
function DynListLabelFields({ path, onRemove }: RowProps) {
  const { t } = useTranslation()
  return (
    <FieldLine>
      <TextField name={`${path}.name`} label={t('t76')} />
      <TextField name={`${path}.value`} label={t('t77')} span={0.5} />
      <RemoveButton onRemove={onRemove} />
    </FieldLine>
  )
}
