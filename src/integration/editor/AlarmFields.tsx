import { createContext, type PropsWithChildren, use, useDeferredValue } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import {
  bitOptions,
  bitWidthOf,
  type Choice,
  type Option,
  positionOf,
} from '../description/enumerations'
import { CheckField, SelectField, TextField } from '../fields/BoundFields'
import { Controls, FieldLine } from '../fields/layout'
import { RemoveButton, RowList, type RowProps } from '../fields/RowList'
import { useField } from '../fields/useField'
import { useRowOptions } from './references'

/** Made once for all rows: there may be 800. */
const ParameterOptions = createContext<Option<string>[]>([])

export function AlarmFields() {
  const { t } = useTranslation()
  return (
    <WithParameterOptions>
      <RowList
        name="alarms"
        Row={AlarmRow}
        rowLabel={t('t160')}
        addText={t('t160')}
        estimatedRowHeight={75}
      />
    </WithParameterOptions>
  )
}

function WithParameterOptions({ children }: PropsWithChildren) {
  // The selects may follow a moment after the key that renames a parameter.
  const options = useDeferredValue(useRowOptions('parameters'))
  return <ParameterOptions value={options}>{children}</ParameterOptions>
}

function ParameterSelect({ name }: { name: string }) {
  const { t } = useTranslation()
  return <SelectField name={name} label={t('t119')} options={use(ParameterOptions)} searchable />
}

function AlarmRow({ path, onRemove }: RowProps) {
  const { t } = useTranslation()
  const { getValues } = useFormContext()
  const name = useField<string>(`${path}.name`)
  const chosen = positionOf(useWatch({ name: `${path}.parameterIdx` }))
  const width = useWatch({
    name: `parameters.${chosen ?? 0}.storageType`,
    compute: (storageType?: Choice) => bitWidthOf(storageType?.value),
  })
  const bits = bitOptions(chosen === undefined ? 1 : width)

  function copyName() {
    if (chosen !== undefined) name.change(getValues(`parameters.${chosen}.description`) ?? '')
  }

  return (
    <FieldLine>
      <ParameterSelect name={`${path}.parameterIdx`} />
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
