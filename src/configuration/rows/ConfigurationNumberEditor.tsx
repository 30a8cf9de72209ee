/*
 * Edits a numeric setting as free text and writes it only if it is a number within the limits and
 * differs from the stored one. `getNumberRules` supplies the field, limits and precision that the
 * parsing, the hint and the arrow keys all go by. `InlineEditor` holds the typed text and asks
 * `judge` for a verdict: a refusal, a write, or undefined when there is nothing to do.
 */
import { useTranslation } from 'react-i18next'
import {
  fixedText,
  isGroupedNumber,
  parseTypedNumber,
  parseWholeNumber,
  steppedValue,
} from '@/design/foundation/inputs/numberRules'
import { getNumberRules, getUnitText } from '@/unit/menus/itemValues'
import { InlineEditor, type Verdict } from './InlineEditor'
import { RowInput } from './RowInput'
import type { EditorProps } from './rowTypes'
import { ValueText } from './ValueBox'

/**
 * Any other key finds no entry here and is left to the input.
 */
const STEP_DIRECTIONS: Record<string, number> = { ArrowUp: 1, ArrowDown: -1 }

/** Not an `InputNumber`: that would clamp and round, and so write what the user never typed. */
export function ConfigurationNumberEditor({ item, htmlId, onSave }: EditorProps) {
  const { t } = useTranslation()
  const rules = getNumberRules(item)
  const { field, min, max, precision } = rules
  const storedText = item[field]
  const stored = parseTypedNumber(storedText ?? '')
  const parse = rules.isInteger ? parseWholeNumber : parseTypedNumber
  // A stored text that is no number cannot be edited as one, so the row only shows its value. An
  // empty or absent one still gets the editor.
  if (storedText && stored === undefined) return <ValueText value={item.value} />

  function judge(typed: string): Verdict {
    if (!typed.trim()) return undefined
    const number = parse(typed)
    // Must come before the range check, which would also catch this text but blame the limits.
    if (number === undefined && isGroupedNumber(typed)) return { refusal: t('t5250') }
    if (number === undefined || number < min || number > max) {
      return { refusal: t('t3774', { minAddr: min, maxAddr: max }) }
    }
    // Numbers are compared, not texts, so another spelling of the stored number is not written.
    if (number === stored) return undefined
    const text = toPlainText(number)
    const change = { ival: text, fval: text, valueProperty: field, tmpValue: text }
    return { write: () => onSave(item, { value: item.value, ...change }) }
  }

  return (
    <InlineEditor
      {...{ htmlId, judge }}
      display={item.value}
      stored={(precision ? stored?.toFixed(precision) : storedText) ?? ''}
      hint={
        <>
          {t('t541')}: <b>{min}</b>, {t('t542')}: <b>{max}</b>
        </>
      }
      renderInput={(input, setText) => (
        <RowInput
          {...input}
          role="spinbutton"
          aria-valuemin={min}
          aria-valuemax={max}
          aria-valuenow={parse(input.value)}
          // The number pad of a phone has no minus.
          inputMode={min < 0 ? 'text' : 'decimal'}
          suffix={getUnitText(item)}
          onChange={(event) => setText(event.target.value)}
          onKeyDown={(event) => {
            const direction = STEP_DIRECTIONS[event.key]
            if (!direction) return
            // Without this the browser would also move the caret to the start or end of the text.
            event.preventDefault()
            // Text that does not parse is handed over as it stands; if no step comes of it, the
            // text is left alone.
            const stepped = steppedValue(parse(input.value) ?? input.value, direction, rules)
            if (stepped !== undefined) setText(String(fixedText(stepped, rules)))
          }}
        />
      )}
    />
  )
}

/** With a point, and without the exponent that `String` gives a very small number. */
function toPlainText(number: number): string {
  // `|| 0` also turns -0 into 0, which would come out as '-0'. `String(1e-7)` is '1e-7', while
  // this gives '0.0000001'.
  return (number || 0).toLocaleString('en-US', { useGrouping: false, maximumFractionDigits: 20 })
}
