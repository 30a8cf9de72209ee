import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CheckLine } from '@/design/components/fields/CheckLine'
import { Tooltip, type TooltipPlacement } from '@/design/foundation/feedback/Tooltip'
import { InputNumber } from '@/design/foundation/inputs/InputNumber'
import { parseScientificNumber, parseWholeNumber } from '@/design/foundation/inputs/numberRules'
import { TextInput, type TextInputProps } from '@/design/foundation/inputs/TextInput'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { Span } from '@/design/foundation/styling/primitives'
import type { Choice, NumberEntry, Option } from '../description/enumerations'
import { isWrongNumber } from '../description/wrongNumbers'
import { Cell } from './layout'
import { useField } from './useField'

interface CellProps {
  span?: number
  tooltip?: string
  tooltipPlacement?: TooltipPlacement
}

interface FieldProps extends CellProps {
  name: string
  label?: string
}

interface NumberRange {
  min: number
  max: number
}

export type AnyOption = Option<number | string>

export function TextField(props: FieldProps & Pick<TextInputProps, 'readOnly' | 'placeholder'>) {
  const { name, label, readOnly, placeholder } = props
  const { value = '', change, message } = useField<string>(name)
  return (
    <FieldCell {...props}>
      <TextInput
        {...{ name, label, readOnly, placeholder, value }}
        error={errorOf(message)}
        aria-label={label ?? placeholder}
        autoComplete="off"
        onChange={(event) => change(event.target.value)}
      />
    </FieldCell>
  )
}

/** "-" and "3.4e" are on their way to a number. */
const UNFINISHED = /^[+-]?([\d.,]+e[+-]?)?$/i

/**
 * Holds a number, the empty text, or a text that is no number to be taken: that one stays to be
 * corrected, also while its row is out of view, and no file is written before.
 */
export function NumberField(props: FieldProps & Partial<NumberRange> & { isInteger?: boolean }) {
  const { name, label, isInteger } = props
  const { min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY } = props
  const parse = isInteger ? parseWholeNumber : parseScientificNumber
  const { t } = useTranslation()
  const { value = '', change, message } = useField<NumberEntry>(name)
  const [hasFocus, setFocus] = useState(false)
  const isRefused = isWrongNumber(value) && !(hasFocus && UNFINISHED.test(String(value)))
  const isNumber = parse(String(value)) !== undefined
  const range = max === Number.POSITIVE_INFINITY ? 't3786' : 't3774'
  const refusal = isNumber ? t(range, { minAddr: min, maxAddr: max }) : t('t5250')
  // A new row's 0 stands for none where a number has to be larger.
  const shown = value === 0 && min > 0 ? '' : value

  function take(typed: number | string | undefined = '') {
    const number = parse(String(typed))
    const isTaken = number !== undefined && number >= min && number <= max
    const entry = isTaken ? number : String(typed)
    // It also reports when the user merely passes through.
    if (entry !== shown) change(entry)
  }

  return (
    <FieldCell {...props}>
      <InputNumber
        {...{ name, label, isInteger }}
        isStrict
        error={errorOf(isRefused ? refusal : message)}
        min={Number.NEGATIVE_INFINITY}
        // These take neither an infinity nor an exponent.
        aria-valuemin={props.min}
        aria-valuemax={props.max}
        aria-valuenow={typeof shown !== 'number' || String(shown).includes('e') ? undefined : shown}
        value={shown}
        onChange={take}
        onFocus={() => setFocus(true)}
        onBlur={() => setFocus(false)}
      />
    </FieldCell>
  )
}

/** For a register, a coil or a node: never a fraction, and never below 0. */
export function AddressField(props: FieldProps & Partial<NumberRange>) {
  return <NumberField min={0} {...props} isInteger />
}

export interface SelectFieldProps extends FieldProps {
  options: readonly AnyOption[]
  /** Asked whenever an option is drawn. */
  getOptionLabel?: (option: AnyOption) => string
  /** Shown while nothing is chosen. */
  fallback?: AnyOption
  clearable?: boolean
  searchable?: boolean
  /** Told of the text that the options are searched for. */
  onSearch?: (text: string) => void
  disabled?: boolean
}

export function SelectField(props: SelectFieldProps) {
  const { name, label, options, fallback = null, clearable, searchable, disabled } = props
  const { getOptionLabel, onSearch } = props
  const { value, change, message } = useField<Choice<number | string>>(name)
  const [isOpen, setOpen] = useState(false)
  return (
    // The tooltip would cover the first options.
    <FieldCell {...props} hidesTooltip={isOpen}>
      <SelectInput
        {...{ name, label, options, getOptionLabel, clearable, searchable, disabled }}
        error={errorOf(message)}
        {...MENU_IN_VIEW}
        value={shownOption(value?.value, options) ?? fallback}
        onChange={change}
        onInputChange={onSearch}
        onMenuOpen={() => setOpen(true)}
        onMenuClose={() => setOpen(false)}
      />
    </FieldCell>
  )
}

/** What is chosen stays when the options change. */
export function MultiSelectField(props: FieldProps & { options: readonly Option[] }) {
  const { name, label, options } = props
  const { value = [], change } = useField<readonly Option[]>(name)
  return (
    <FieldCell {...props}>
      <SelectInput
        {...{ name, label, options, value }}
        {...MENU_IN_VIEW}
        isMulti
        onChange={change}
      />
    </FieldCell>
  )
}

export function CheckField({ name, label }: { name: string; label: string }) {
  const { value = false, change } = useField<boolean>(name)
  return <CheckLine {...{ name, label }} checked={value} onChange={change} />
}

/** The kit's own scrolling goes by the window, and knows nothing of the footer. */
const MENU_IN_VIEW = { useAutoScroll: true, menuShouldScrollIntoView: false, maxMenuHeight: 260 }

/**
 * By value alone: a held label may be empty or out of date. What is not on offer but will be
 * written, a file's unknown unit say, is shown as its number.
 */
function shownOption(value: number | string | undefined, options: readonly AnyOption[]) {
  if (value === undefined || value === '') return undefined
  const offered = options.find((option) => Number(option.value) === Number(value))
  return offered ?? (value === 0 ? undefined : { value, label: String(value) })
}

function errorOf(message: string | undefined) {
  return message ? { errorMessage: <Span whiteSpace="pre-line">{message}</Span> } : undefined
}

const TOOLTIP_STYLES = { root: { display: 'block' }, bubble: { pointerEvents: 'none' } }

function FieldCell(props: CellProps & { hidesTooltip?: boolean; children: ReactNode }) {
  const { span, tooltip, tooltipPlacement, hidesTooltip, children } = props
  if (!tooltip) return <Cell $span={span}>{children}</Cell>
  return (
    <Cell $span={span}>
      <Tooltip
        message={tooltip}
        placement={tooltipPlacement}
        disableToolTip={hidesTooltip}
        styles={TOOLTIP_STYLES}
      >
        {children}
      </Tooltip>
    </Cell>
  )
}
