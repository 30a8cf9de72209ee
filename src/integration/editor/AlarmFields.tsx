/*
 * Shows the alarms of the form as a list of rows that can be added and removed. A row follows two
 * values of the form: the parameter it has chosen and the storage type of that parameter, which
 * decides how many bits are on offer. The name can be typed or copied from the parameter.
 */
import { useFormContext } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { bitWidthOf, type Choice, numberedOptions, positionOf } from '../description/enumerations'
import { CheckField, SelectField, TextField } from '../fields/BoundFields'
import { Controls, FieldLine } from '../fields/layout'
import { RemoveButton, RowList, type RowProps } from '../fields/RowList'
import { useFormValue, useSetField } from '../fields/useField'
import { RowSelect } from './RowSelect'

export function AlarmFields() {
  const { t } = useTranslation()
  return (
    <RowList
      name="alarms"
      Row={AlarmRow}
      rowLabel={t('t160')}
      addText={t('t160')}
      estimatedRowHeight={75}
    />
  )
}

function AlarmRow({ path, onRemove }: RowProps) {
  const { t } = useTranslation()
  const { getValues } = useFormContext()
  const setField = useSetField()
  const chosen = positionOf(useFormValue<Choice<string>>(`${path}.parameterIdx`))
  // Without a choice this follows row -1, which does not exist, so the hook still runs on every
  // render as React requires.
  const storageType = useFormValue<number>(`parameters.${chosen ?? -1}.storageType.value`)
  // A narrower type shortens the options but does not reset a bit chosen before; the validation
  // reports it.
  const bits = numberedOptions(bitWidthOf(storageType))

  // Copies the description once, as it is at the click; later changes to it do not follow.
  // Position 0 is a valid choice, hence the comparison with undefined.
  function copyName() {
    if (chosen === undefined) return
    setField(`${path}.name`, getValues(`parameters.${chosen}.description`) ?? '')
  }

  return (
    <FieldLine>
      <RowSelect name={`${path}.parameterIdx`} label={t('t119')} list="parameters" searchable />
      <Button variant="secondary" height={50} px="12px" title={t('t4853')} onClick={copyName}>
        {'> >'}
      </Button>
      <TextField name={`${path}.name`} label={t('t76')} span={2} />
      <SelectField name={`${path}.bit`} label={t('t944')} options={bits} span={0.7} />
      <Controls>
        <CheckField name={`${path}.negated`} label={t('t945')} />
        <RemoveButton onRemove={onRemove} />
      </Controls>
    </FieldLine>
  )
}
