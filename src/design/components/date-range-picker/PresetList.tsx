/*
 * Draws the presets as a column of buttons and reports the entry that is clicked. It computes no
 * dates and keeps no state: the caller passes in the chosen preset and turns the reported entry
 * into a range.
 */
import { innerFocusRing } from '../../foundation/keyboard/focusRing'
import { ButtonElement, Li, Ul } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { bodyText } from '../../foundation/theme/bodyText'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { type DateRangePreset, PRESETS, type PresetEntry } from './dateRanges'

interface PresetListProps {
  chosen: DateRangePreset
  isSmallScreen: boolean
  onChoose: (entry: PresetEntry) => void
  testId?: string
}

export function PresetList({ chosen, isSmallScreen, onChoose, testId }: PresetListProps) {
  const theme = useTheme()
  const { palette } = theme
  // Filtered before the index is taken, so the test ids count what is shown: "From - to" has index
  // 5 on a large screen and 3 on a small one.
  const shown = PRESETS.filter((entry) => !(isSmallScreen && entry.isForLargeScreens))
  return (
    <Ul
      testId={testId && `filters-ul-${testId}`}
      listStyle="none"
      width="100%"
      m={0}
      mr={spacingPx(theme).md}
      p={0}
    >
      {shown.map((entry, index) => (
        <Li
          key={entry.preset}
          testId={testId && `filters-li-${testId}-${index}`}
          borderTop={index > 0 && `1px solid ${palette.divider}`}
          color={entry.preset === chosen ? palette.action.active : palette.text.primary}
        >
          <PresetButton aria-pressed={entry.preset === chosen} onClick={() => onChoose(entry)}>
            {entry.label}
          </PresetButton>
        </Li>
      ))}
    </Ul>
  )
}

/**
 * `type` keeps a click from submitting a form around the list, and the inherited colour lets the
 * list item mark the chosen preset.
 */
const PresetButton = styled(ButtonElement).attrs(({ theme }) => ({
  ...bodyText(theme),
  type: 'button',
  width: '100%',
  p: spacingPx(theme).xs,
  border: 'none',
  bg: 'transparent',
  color: 'inherit',
  textAlign: 'left',
  whiteSpace: 'nowrap',
  cursor: 'pointer',
}))`
  ${innerFocusRing}
  &:hover {
    background-color: ${({ theme }) => theme.palette.action.hover};
  }
`
