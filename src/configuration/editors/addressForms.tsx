/*
 * Provides two dialog forms for a point's address: one picks the kind of node and either numbers
 * or a calculation, the other takes a single number. Each copies the stored values into local
 * state and judges the numbers anew on each render, where undefined means refused. Submitting
 * turns on the error display, and only if nothing is refused are the writes built and handed to
 * onSave. The forms send nothing themselves; the failed writes in tried are passed on to the
 * functions that build the next ones.
 */
import { type ComponentProps, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { Alert } from '@/design/foundation/feedback/Alert'
import { parseWholeNumber } from '@/design/foundation/inputs/numberRules'
import { TextInput } from '@/design/foundation/inputs/TextInput'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { styled } from '@/design/foundation/styling/styled'
import { AddressFieldMax, AddressFieldMin } from '@/unit/devices/enumerations'
import { type Choice, getMaxLength } from '@/unit/menus/itemValues'
import { isEquipmentPath } from '@/unit/menus/listRules'
import { NetworkNodeType } from '@/unit/menus/networkPoints'
import {
  type AddressedPoint,
  getPointChoices,
  getPointValues,
  nodeTypeOptions,
  type PointValues,
  type PointWrite,
  toNamedValueWrites,
  toPointWrites,
} from '@/unit/menus/pointChanges'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { EditorDialog } from './EditorDialog'
import { FieldLine, FieldStack } from './fieldLayout'

interface AddressFormProps {
  /**
   * Passed on unchanged to EditorDialog, so the caller owns the open state and the status of the
   * save.
   */
  frame: Pick<ComponentProps<typeof EditorDialog>, 'editor' | 'title' | 'description'>
  group: AddressedPoint
  unit: UnitRecord
  /** The writes of the tries that failed. */
  tried: PointWrite[]
  onSave: (writes: PointWrite[]) => void
}

const MIN = AddressFieldMin.MIN_LIMIT_VALUE

/**
 * The field names double as keys into the point's values, and the const assertion keeps them
 * literal so that this lookup type-checks. The labels are translation keys.
 */
const NUMBER_FIELDS = [
  { field: 'node', label: 't23', max: AddressFieldMax.NODE },
  { field: 'mod', label: 't24', max: AddressFieldMax.MOD },
  { field: 'point', label: 't35', max: AddressFieldMax.POINT },
] as const

export function PointAddressForm({ frame, group, unit, tried, onSave }: AddressFormProps) {
  const { t } = useTranslation()
  const { pathname } = useLocation()
  const stored = getPointValues(group)
  // Only the first render's values are taken over; a later change of the group does not overwrite
  // what the user has entered.
  const [values, setValues] = useState(stored)
  const [wasSubmitted, setSubmitted] = useState(false)
  const set = (field: keyof PointValues) => (value: string) =>
    setValues({ ...values, [field]: value })

  const { types, calculations } = getPointChoices(group)
  const isCalculation = values.io === NetworkNodeType.NODE_TYPE_CALC
  const hasModule = values.io === NetworkNodeType.NODE_TYPE_RCO
  // A calculation leaves this list empty, so submit finds nothing to refuse and adds no numbers.
  // The module is asked for only with the RCO type; for other types it stays in the values as it
  // was, unjudged.
  const numbers = NUMBER_FIELDS.filter(
    ({ field }) => !isCalculation && (field !== 'mod' || hasModule),
  ).map((entry) => {
    const typed = values[entry.field]
    // What the unit holds already is not the user's to answer for.
    const isUntouched = typed === stored[entry.field] && values.io === stored.io
    return { ...entry, judged: isUntouched ? typed : toWholeNumber(typed, entry.max) }
  })

  function submit() {
    setSubmitted(true)
    // The dialog stays open here, and the refused fields turn from their tip to an error because
    // wasSubmitted is now set.
    if (numbers.some(({ judged }) => judged === undefined)) return
    const address = Object.fromEntries(numbers.map(({ field, judged }) => [field, judged]))
    // The judged numbers replace the raw text, while the name, type, node type and calculation go
    // through as they are in state.
    onSave(toPointWrites(group, { ...values, ...address }, tried))
  }

  // Disables Save, and EditorDialog then ignores the Enter key as well, so submit is not reached
  // without a calculation.
  const lacksCalculation = isCalculation && values.calc === undefined
  return (
    <EditorDialog {...frame} isSaveDisabled={lacksCalculation} onSubmit={submit}>
      <FieldStack>
        <NameField group={group} value={values.name} onChange={set('name')} />
        <ChoiceField
          label={t('t34')}
          choices={types}
          value={values.type}
          storedText={group.optionsLine?.value}
          onChange={set('type')}
        />
        <ChoiceField
          label={t('t56')}
          choices={nodeTypeOptions(unit).map(({ value, label }) => ({ value, label: t(label) }))}
          value={values.io}
          storedText={values.io === NetworkNodeType.NODE_TYPE_NA ? t('t423') : undefined}
          onChange={set('io')}
        />
        {isCalculation ? (
          <ChoiceField
            label={t('t167')}
            choices={calculations}
            value={values.calc}
            storedText={stored.io === values.io ? group.addressLine.value : undefined}
            onChange={set('calc')}
          />
        ) : (
          <FieldLine>
            {numbers.map(({ field, label, max, judged }) => (
              <NumberField
                key={field}
                label={t(label)}
                max={max}
                value={values[field]}
                isRefused={wasSubmitted && judged === undefined}
                onChange={set(field)}
              />
            ))}
          </FieldLine>
        )}
        {lacksCalculation && <Alert type="info" message={t('t4260')} styles={NO_MARGIN} />}
        {isCalculation && !lacksCalculation && isEquipmentPath(pathname) && (
          <Alert type="warning" message={t('t3863')} styles={NO_MARGIN} />
        )}
      </FieldStack>
    </EditorDialog>
  )
}

/** A controller's node has no bound of its own: its number takes up to three digits. */
const MOST_NODE_DIGITS = 3

/**
 * Works like the form above, but with one number and no choices. The name is handed on even where
 * its field is not shown.
 */
export function NamedValueAddressForm({ frame, group, tried, onSave }: AddressFormProps) {
  const { t } = useTranslation()
  const stored = group.addressLine.value ?? ''
  const [name, setName] = useState(group.name ?? '')
  const [value, setValue] = useState(stored)
  const [wasSubmitted, setSubmitted] = useState(false)
  // The largest number that fits the digits: a length of 3 gives 10 ** 3 - 1 = 999, a length of 2
  // gives 99. A missing or zero length falls back to three digits.
  const max = 10 ** (getMaxLength(group.addressLine) || MOST_NODE_DIGITS) - 1
  // The stored text passes without a check, also when the user changes it and then types it back.
  const judged = value === stored ? stored : toWholeNumber(value, max)

  function submit() {
    setSubmitted(true)
    if (judged !== undefined) onSave(toNamedValueWrites(group, name, judged, tried))
  }

  return (
    <EditorDialog {...frame} onSubmit={submit}>
      <FieldStack>
        <NameField group={group} value={name} onChange={setName} />
        <NumberField
          label={t('t77')}
          {...{ max, value }}
          isRefused={wasSubmitted && judged === undefined}
          onChange={setValue}
        />
      </FieldStack>
    </EditorDialog>
  )
}

/** Nothing is clamped or cut: a slip of the finger would move the point to another's address. */
function toWholeNumber(typed: string, max: number): string | undefined {
  // NaN fails both comparisons below, so text that is no whole number ends up refused just like
  // one out of range.
  const number = parseWholeNumber(typed) ?? Number.NaN
  // Both bounds are allowed. With a maximum of 999, 999 passes and 1000 is refused.
  return number >= MIN && number <= max ? String(number) : undefined
}

interface FieldProps {
  value: string | undefined
  onChange: (value: string) => void
}

function NameField({ group, value, onChange }: FieldProps & { group: AddressedPoint }) {
  const { t } = useTranslation()
  // A group without a pnum has no name to write, so the field is left out.
  const hasNameRow = group.pnum !== undefined
  return (
    hasNameRow && (
      <TextInput
        label={t('t76')}
        autoComplete="off"
        maxLength={getMaxLength(group)}
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
    )
  )
}

interface ChoiceFieldProps extends FieldProps {
  label: string
  choices: Choice[]
  /** What the unit says for a stored value that is none of the choices. */
  storedText?: string
}

function ChoiceField({ label, choices, value, storedText, onChange }: ChoiceFieldProps) {
  // Keeps a stored value visible that is not among the choices, labelled with the unit's text or
  // else the bare value. Without it the select would look empty although something is set.
  const stored = value === undefined ? null : { value, label: storedText || value }
  return (
    choices.length > 0 && (
      <SelectInput<Choice>
        label={label}
        options={choices}
        value={choices.find((choice) => choice.value === value) ?? stored}
        onChange={(choice) => choice && onChange(choice.value)}
      />
    )
  )
}

function NumberField(props: FieldProps & { label: string; max: number; isRefused: boolean }) {
  const { label, max, isRefused, value, onChange } = props
  const { t } = useTranslation()
  // Ties the range tip to the input for screen readers. The reference is dropped together with the
  // tip when the error takes its place.
  const tipId = useId()
  const errorMessage = t('t3774', { minAddr: MIN, maxAddr: max })
  return (
    <WithTip>
      <TextInput
        {...{ label, value }}
        inputMode="numeric"
        autoComplete="off"
        aria-describedby={isRefused ? undefined : tipId}
        error={isRefused ? { errorMessage } : undefined}
        onChange={(event) => onChange(event.target.value)}
      />
      {!isRefused && (
        <AddressFieldRangeTip id={tipId}>
          {t('t541')}: <b>{MIN}</b> · {t('t542')}: <b>{max}</b>
        </AddressFieldRangeTip>
      )}
    </WithTip>
  )
}

const NO_MARGIN = { root: { mb: 0 } }

/** The tip keeps its room while it is hidden, so that the buttons do not move under a click. */
const WithTip = styled('div')`
  &:not(:focus-within) > small {
    visibility: hidden;
  }
`

const AddressFieldRangeTip = styled('small')`
  display: block;
  padding: ${({ theme }) => theme.spacing.xxs}px ${({ theme }) => theme.spacing.xs}px 0;
  font-size: ${({ theme }) => theme.typography.fontSizeSmall};
  color: ${({ theme }) => theme.palette.text.secondary};
`
