/*
 * Draws the controls inside a table row and the panel that an expanded row shows. The controls
 * keep no state of their own: a tick goes by row key through `RowCheckbox`, and the expander hands
 * its row's index back to `onToggle`. While a row is not loaded, both are drawn disabled, so the
 * row keeps its shape until the data comes. The caller gives the height in pixels.
 */
import { useTranslation } from 'react-i18next'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { innerFocusRing } from '../../foundation/keyboard/focusRing'
import { ButtonElement, Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { RowCheckbox, SelectionBox } from '../../foundation/table/SelectionBoxes'
import type { RowCheckboxProps, RowKey } from '../../foundation/table/tableTypes'
import { spacingPx } from '../../foundation/theme/theme'

interface SelectionControlProps {
  /** None while the row is not loaded: such a row cannot be ticked. */
  rowKey: RowKey | undefined
  unloadedProps: RowCheckboxProps | undefined
  height: number
}

export function SelectionControl({ rowKey, unloadedProps, height }: SelectionControlProps) {
  const { t } = useTranslation()
  // `defaultChecked` is dropped so that an unloaded row gets no first tick from it. What is left
  // is spread before `label` and `disabled`, so it cannot enable the box or rename it.
  const { defaultChecked: _, ...box } = unloadedProps ?? {}
  return (
    <Div display="flex" alignItems="center" pl={2} style={{ height }}>
      {rowKey === undefined ? (
        <SelectionBox {...box} label={t('t4000')} disabled />
      ) : (
        <RowCheckbox rowKey={rowKey} />
      )}
    </Div>
  )
}

interface ExpanderProps {
  /**
   * The row is named by its place in the list, and `onToggle` gets this same number back.
   */
  index: number
  isExpanded: boolean
  isLoaded: boolean
  height: number
  onToggle: (index: number) => void
}

export function Expander({ index, isExpanded, isLoaded, height, onToggle }: ExpanderProps) {
  const { t } = useTranslation()
  return (
    <ExpanderButton
      type="button"
      aria-label={t('t3000')}
      aria-expanded={isExpanded}
      disabled={!isLoaded}
      style={{ height }}
      onClick={() => onToggle(index)}
    >
      <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isExpanded ? 0 : -90} />
    </ExpanderButton>
  )
}

/**
 * `Expander` stands above this constant but reads it while rendering, by which time the module has
 * been evaluated.
 */
const ExpanderButton = styled(ButtonElement)`
  display: flex;
  flex: 1;
  align-items: center;
  padding: 0 0 0 ${({ theme }) => theme.spacing.xlg}px;
  border: none;
  background: none;
  color: inherit;
  cursor: pointer;
  ${innerFocusRing}

  &:disabled {
    opacity: 0.5;
    cursor: not-allowed;
  }
`

/** Lies over the lower part of an expanded row, above that row's own line. */
export const Expansion = styled(Div).attrs(({ theme }) => ({
  position: 'absolute',
  zIndex: 1,
  left: 0,
  right: 0,
  bottom: '1px',
  boxSizing: 'border-box',
  overflow: 'auto',
  p: spacingPx(theme).xlg,
  bg: theme.palette.grey[10],
  borderTop: `1px solid ${theme.palette.divider}`,
}))``
