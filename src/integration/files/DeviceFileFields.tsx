/*
 * Draws the two lists of the device file form, parameters and alarms, as a heading and a `RowList`
 * each. The list hands its row component a path, and the row binds its fields by adding their
 * names to it, as in "alarms.2.bit", which is also how an error finds its field. The values live
 * in the surrounding form and not here. In both kinds of row, the message type decides whether the
 * field that only suits registers can be used.
 */
import { useTranslation } from 'react-i18next'
import {
  ALARM_MESSAGE_TYPES,
  AlarmPriority,
  DeviceFileStorageType,
} from '../description/deviceFile'
import {
  EngineeringUnit,
  ModbusMessageType,
  numberedOptions,
  optionsOf,
  WordOrderConversion,
} from '../description/enumerations'
import {
  AddressField,
  CheckField,
  NumberField,
  SelectField,
  TextField,
} from '../fields/BoundFields'
import { Controls, FieldLine, SectionHeading } from '../fields/layout'
import { RemoveButton, RowList, type RowProps } from '../fields/RowList'
import { useFormValue } from '../fields/useField'

const STORAGE_TYPES = optionsOf(DeviceFileStorageType)
const UNITS = optionsOf(EngineeringUnit)
const MESSAGE_TYPES = optionsOf(ModbusMessageType)
const CONVERSIONS = optionsOf(WordOrderConversion)
const PRIORITIES = optionsOf(AlarmPriority)
/**
 * A Modbus register has 16 bits.
 */
const BITS = numberedOptions(16)

/**
 * The list's name has to match the key in the form. A row here has two lines of fields where an
 * alarm has one, hence the larger height estimate.
 */
export function DeviceFileParameterFields() {
  const { t } = useTranslation()
  return (
    <>
      <SectionHeading>{t('t941')}</SectionHeading>
      <RowList
        name="parameters"
        Row={ParameterRow}
        rowLabel={t('t119')}
        addText={t('t119')}
        newRow={{ address: '' }}
        estimatedRowHeight={133}
      />
    </>
  )
}

export function DeviceFileAlarmFields() {
  const { t } = useTranslation()
  return (
    <>
      <SectionHeading>{t('t152')}</SectionHeading>
      <RowList
        name="alarms"
        Row={AlarmRow}
        rowLabel={t('t160')}
        addText={t('t160')}
        estimatedRowHeight={75}
      />
    </>
  )
}

/**
 * Both lines are six columns wide, so that they stand in step: six cells of 140 px with five gaps
 * of 8 make 880, and so do 288 + 288 + 214 + 66 with three gaps.
 */
function ParameterRow({ path, onRemove }: RowProps) {
  const { t } = useTranslation()
  const isRegister = useIsRegister(path)
  return (
    <>
      <FieldLine>
        <AddressField name={`${path}.address`} label={t('t57')} tooltip={t('t933')} />
        <TextField name={`${path}.description`} label={t('t132')} />
        <SelectField name={`${path}.storageType`} label={t('t934')} options={STORAGE_TYPES} />
        <SelectField name={`${path}.unit`} label={t('t223')} options={UNITS} />
        <NumberField name={`${path}.min`} label={t('t541')} />
        <NumberField name={`${path}.max`} label={t('t542')} />
      </FieldLine>
      <FieldLine>
        <Controls $span={2}>
          <CheckField name={`${path}.readonly`} label={t('t937')} />
          <CheckField name={`${path}.logEnabled`} label={t('t938')} />
        </Controls>
        <SelectField
          name={`${path}.messageType`}
          label={t('t939')}
          options={MESSAGE_TYPES}
          span={2}
        />
        <SelectField
          name={`${path}.conversion`}
          label={t('t940')}
          options={CONVERSIONS}
          disabled={!isRegister}
          span={1.5}
        />
        <Controls $span={0.5}>
          <RemoveButton onRemove={onRemove} />
        </Controls>
      </FieldLine>
    </>
  )
}

/**
 * Alarms choose from a list of message types of their own. The priority is shown but cannot be
 * changed here.
 */
function AlarmRow({ path, onRemove }: RowProps) {
  const { t } = useTranslation()
  const isRegister = useIsRegister(path)
  return (
    <FieldLine>
      <AddressField name={`${path}.address`} label={t('t942')} />
      <TextField name={`${path}.name`} label={t('t76')} span={2} />
      <SelectField
        name={`${path}.messageType`}
        label={t('t939')}
        options={ALARM_MESSAGE_TYPES}
        span={1.4}
      />
      <SelectField
        name={`${path}.priority`}
        label={t('t943')}
        options={PRIORITIES}
        disabled
        span={0.7}
      />
      <SelectField
        name={`${path}.bit`}
        label={t('t944')}
        options={BITS}
        disabled={!isRegister}
        span={0.7}
      />
      <Controls>
        <CheckField name={`${path}.negated`} label={t('t945')} />
        <RemoveButton onRemove={onRemove} />
      </Controls>
    </FieldLine>
  )
}

/** A coil or a discrete input is a single bit: it has neither words nor bits to choose from. */
function useIsRegister(path: string) {
  // This reads the number inside the chosen option, so it draws the row again when that number
  // changes and not for every edit elsewhere. While no type is chosen it is undefined, which
  // counts as no register.
  const kind = useFormValue<number>(`${path}.messageType.value`)
  return kind === ModbusMessageType.HOLDING_REGISTER || kind === ModbusMessageType.INPUT_REGISTER
}
