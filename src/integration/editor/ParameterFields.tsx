/*
 * Draws the `parameters` rows, each on three lines of fields. The label list and the group of a
 * parameter are positions in other lists of the form, chosen through RowSelect. Alarms refer to
 * parameters in the same way, so removing a parameter also rewrites parameterIdx in the alarms.
 */
import { useTranslation } from 'react-i18next'
import {
  DeviceCategory,
  EngineeringUnit,
  ModbusMessageType,
  optionsOf,
  StorageType,
  SwapMode,
} from '../description/enumerations'
import { tagsOfCategory } from '../description/tags'
import {
  AddressField,
  CheckField,
  MultiSelectField,
  NumberField,
  SelectField,
  TextField,
} from '../fields/BoundFields'
import { Controls, FieldLine } from '../fields/layout'
import { RemoveButton, RowList, type RowProps } from '../fields/RowList'
import { useFormValue } from '../fields/useField'
import { RowSelect } from './RowSelect'
import { useFollowRemoval } from './references'

/**
 * Built once when the module loads, so that the rows share the same option arrays.
 */
const STORAGE_TYPES = optionsOf(StorageType)
const UNITS = optionsOf(EngineeringUnit)
const MESSAGE_TYPES = optionsOf(ModbusMessageType)
const SWAP_MODES = optionsOf(SwapMode)

/**
 * A new row starts with an empty address rather than 0, because 0 is a valid address here:
 * NumberField blanks a 0 only where the minimum is above 0, and AddressField sets it to 0.
 */
export function ParameterFields() {
  const { t } = useTranslation()
  return (
    <RowList
      name="parameters"
      Row={ParameterRow}
      rowLabel={t('t119')}
      addText={t('t119')}
      newRow={{ address: '' }}
      estimatedRowHeight={191}
      onRemoved={useFollowRemoval('alarms', 'parameterIdx')}
    />
  )
}

/**
 * A row without a groupIndex shows the first group through fallback 0, but nothing is written to
 * the form by that. The label list has no fallback, so it shows as empty while none is chosen, and
 * it can be cleared again.
 */
function ParameterRow({ path, onRemove }: RowProps) {
  const { t } = useTranslation()
  // Belongs to the whole device, not to the row. It decides only which tags are offered: tags
  // already chosen stay when the category changes. A category of 0 is kept, since only null and
  // undefined fall back to General.
  const category = useFormValue<number>('basicInfo.deviceCategory.value') ?? DeviceCategory.General
  return (
    <>
      <FieldLine>
        <AddressField name={`${path}.address`} label={t('t3250')} />
        <TextField name={`${path}.description`} label={t('t76')} span={2} />
        <SelectField
          name={`${path}.storageType`}
          label={t('t3251')}
          options={STORAGE_TYPES}
          span={0.85}
        />
        <RowSelect
          name={`${path}.dynlistIndex`}
          label={t('t3252')}
          list="dynlists"
          clearable
          span={1.15}
        />
        <RowSelect name={`${path}.groupIndex`} label={t('t949')} list="groups" fallback={0} />
        <SelectField name={`${path}.unit`} label={t('t223')} options={UNITS} />
      </FieldLine>
      <FieldLine>
        <NumberField name={`${path}.min`} label={t('t3253')} />
        <NumberField name={`${path}.def`} label={t('t3254')} />
        <NumberField name={`${path}.max`} label={t('t3255')} />
        <SelectField
          name={`${path}.messageType`}
          label={t('t3256')}
          options={MESSAGE_TYPES}
          span={1.15}
        />
        <SelectField
          name={`${path}.swapMode`}
          label={t('t3258')}
          options={SWAP_MODES}
          span={0.85}
        />
        <Controls $span={2}>
          <CheckField name={`${path}.readonly`} label={t('t3260')} />
          <CheckField name={`${path}.logEnabled`} label={t('t3261')} />
          <RemoveButton onRemove={onRemove} />
        </Controls>
      </FieldLine>
      <FieldLine>
        <MultiSelectField
          name={`${path}.deviceSpecificTags`}
          label={t('t3287')}
          options={tagsOfCategory(category)}
        />
      </FieldLine>
    </>
  )
}
