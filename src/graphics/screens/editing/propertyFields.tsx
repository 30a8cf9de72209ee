/*
 * Supplies the sections and fields from which property panels are put together. The fields keep no
 * state of their own: they show the rules or the size they are given and report a change through a
 * callback. The display flags also write to the rules themselves, so the caller has to render
 * again after `onChange` for the boxes to follow.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { CheckLine } from '@/design/components/fields/CheckLine'
import { Radio } from '@/design/components/fields/Radio'
import { RadioGroup } from '@/design/components/fields/RadioGroup'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { TitleHeading } from '@/design/foundation/text/Headings'
import type { DisplayFlag } from '@/unit/graphics/model/Display'
import type { Rule } from '@/unit/graphics/model/Rules'
import { FONT_SIZE_CHOICES, MIXED_FONT_SIZE_CHOICE } from '../frame/constants'
import { DisplayCheckState, getDisplayCheckState } from './selection'

// What the property panels of both canvases are made of.

/** With the key of its label. */
type Choice<Value> = readonly [value: Value, labelKey: string]

/**
 * The heading row keeps at least 32 pixels without a title or an action, so sections with and
 * without a button line up.
 */
export function PanelSection(props: { title?: string; action?: ReactNode; children: ReactNode }) {
  return (
    <Section>
      <Div display="flex" alignItems="center" justifyContent="space-between" minHeight={32}>
        <TitleHeading role="heading" aria-level={3} minWidth={0} wordWrap="break-word">
          {props.title}
        </TitleHeading>
        {props.action}
      </Div>
      {props.children}
    </Section>
  )
}

interface DisplayFlagsProps {
  rules: readonly Rule[]
  flags: readonly Choice<DisplayFlag>[]
  /** After the rules were changed in place. */
  onChange: () => void
}

export function DisplayFlags({ rules, flags, onChange }: DisplayFlagsProps) {
  const { t } = useTranslation()
  const boxes = flags.map(([flag, labelKey]) => {
    // Over three rules with the flag on, on and off the box is indeterminate. The next click
    // writes one value to all three, which makes them agree.
    const state = getDisplayCheckState(rules, flag)
    return (
      <CheckLine
        key={flag}
        name={flag}
        label={t(labelKey)}
        checked={state === DisplayCheckState.SELECTED}
        indeterminate={state === DisplayCheckState.INTERMEDIATE}
        onChange={(isShown) => {
          // The array and its rules keep their identity, so React cannot notice this change.
          // `onChange` has to come after the loop, when the last rule also has the new value.
          for (const { display } of rules) display[flag] = isShown
          onChange()
        }}
      />
    )
  })
  return <Div mx="-12px">{boxes}</Div>
}

interface FontSizeProps {
  /** Nothing for labels of different sizes. */
  size: string | undefined
  onChange: (size: string) => void
}

/**
 * Without a common size the select shows the mixed entry. If the select reports no choice, nothing
 * is passed on, so `onChange` is not called without one.
 */
export function FontSizeSelect({ size, onChange }: FontSizeProps) {
  const { t } = useTranslation()
  return (
    <Div flex="1 1 0" minWidth={100} maxWidth={160} title={t('t3136')}>
      <SelectInput
        name="font-size"
        label={t('t3136')}
        aria-label={t('t3136')}
        options={FONT_SIZE_CHOICES}
        value={size ? { label: size, value: size } : MIXED_FONT_SIZE_CHOICE}
        menuPlacement="top"
        searchable={false}
        onChange={(choice) => choice && onChange(choice.value)}
      />
    </Div>
  )
}

/** A local graphic knows only two sizes. */
export function LocalFontSizes(props: FontSizeProps & { sizes: readonly Choice<string>[] }) {
  // The radios carry the size itself as their value, so the text from the event target can go to
  // `onChange` unchanged.
  const { t } = useTranslation()
  return (
    <RadioGroup
      horizontal
      name="fontSizeOptions"
      selected={props.size}
      onChange={({ target }) => props.onChange(target.value)}
    >
      {props.sizes.map(([size, labelKey]) => (
        <Radio key={size} value={size} label={t(labelKey)} />
      ))}
    </RadioGroup>
  )
}

export const FieldRow = styled(Div)`
  display: flex;
  align-items: flex-start;
  gap: ${({ theme }) => theme.spacing.md}px;
`

/**
 * The line is drawn between neighbours: three sections in a row get two lines, and the first has
 * none above it.
 */
const Section = styled(Div)`
  padding: ${({ theme }) => `${theme.spacing.xs}px ${theme.spacing.md}px`};
  & + & {
    border-top: 1px solid ${({ theme }) => theme.palette.divider};
  }
`
