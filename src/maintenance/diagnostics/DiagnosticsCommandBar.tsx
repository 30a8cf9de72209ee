/*
 * Draws the bar over the diagnostics log, with search and filter on one side, export and refresh
 * on the other. It keeps no state of its own: values come from the page and changes go back
 * through the callbacks. A running export replaces its button by a spinner, while a running read
 * only disables the refresh button.
 */
import { useTranslation } from 'react-i18next'
import { DotsDropdownMenu } from '@/design/components/dropdown/DropdownMenu'
import { CheckLine } from '@/design/components/fields/CheckLine'
import { SearchInput } from '@/design/components/fields/SearchInput'
import { Button } from '@/design/foundation/buttons/Button'
import { CommandBar, type CommandItem } from '@/design/foundation/buttons/CommandBar'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading5 } from '@/design/foundation/text/Headings'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'

/** Its buttons are squares. */
const BAR_HEIGHT = 50

/**
 * Kept apart from the bar's other props because the filter menu needs just these two.
 */
interface FilterProps {
  showDebug: boolean
  onShowDebugChange: (showDebug: boolean) => void
}

interface DiagnosticsCommandBarProps extends FilterProps {
  searchValue: string
  /**
   * Asks only for the part of a change event that is used, so a plain object with target.value
   * will do as well.
   */
  onSearchInputChange: (event: { target: { value: string } }) => void
  isExporting: boolean
  onExport: () => void
  isReading: boolean
  onRefresh: () => void
}

export function DiagnosticsCommandBar(props: DiagnosticsCommandBarProps) {
  const { t } = useTranslation()
  const { xs } = spacingPx(useTheme())
  // The field wants 320 pixels. The minWidth of 0 lets it shrink below the width of its content
  // where the bar has less room.
  const search = (
    <Div width={320} minWidth={0} alignSelf="center" mx={xs}>
      <SearchInput
        testId="diagnosticLog-search-input"
        name="search"
        label={t('t594')}
        autoComplete="new-password"
        value={props.searchValue}
        onChange={props.onSearchInputChange}
      />
    </Div>
  )
  // Has no disabled state, since the spinner takes its place for as long as an export runs.
  const exportButton: CommandItem = {
    testId: 'diagnosticlog-export-button',
    text: t('t2214'),
    iconOnly: true,
    iconProps: { glyph: ICON.SHARE },
    tooltipProps: { placement: 'bottom' },
    onClick: props.onExport,
  }

  // The fixed height and the item width are the same number, which makes the buttons square. The
  // z-index is above the 1 of the table's sticky headings.
  return (
    <CommandBar
      testId="diagnosticsLogPage-commandBar"
      styles={{
        root: { height: BAR_HEIGHT, minHeight: BAR_HEIGHT, zIndex: 3 },
        item: { width: BAR_HEIGHT },
      }}
      items={[{ onRender: () => search }, { onRender: () => <DebugFilter {...props} /> }]}
      farItems={[
        props.isExporting ? { onRender: () => EXPORT_SPINNER } : exportButton,
        {
          testId: 'refresh-commandBarItem',
          text: t('t60'),
          iconOnly: true,
          iconProps: { glyph: ICON.REFRESH },
          tooltipProps: { placement: 'left' },
          disabled: props.isReading,
          keepsFocus: true,
          onClick: props.onRefresh,
        },
      ]}
    />
  )
}

/**
 * As wide as the button that it replaces, so the refresh button beside it does not move when an
 * export starts or ends. It depends on no props, so one element serves all renders.
 */
const EXPORT_SPINNER = (
  <Div display="flex" alignItems="center" justifyContent="center" width={BAR_HEIGHT}>
    <Spinner size={SpinnerSize.xSmall} isInline />
  </Div>
)

/**
 * The button looks active while debug lines are switched on, so that the setting can be seen with
 * the menu closed.
 */
function DebugFilter({ showDebug, onShowDebugChange }: FilterProps) {
  const { t } = useTranslation()
  const { xs, sm } = spacingPx(useTheme())
  const button = (
    <Button
      testId="diagnostics-filter-button"
      variant="tertiary"
      aria-label={t('t600')}
      iconProps={{ glyph: ICON.FILTER }}
      active={showDebug}
      flex="none"
      size={BAR_HEIGHT}
      p={0}
      borderRadius={0}
    />
  )
  // Keeps the label of the checkbox on one line.
  return (
    <DotsDropdownMenu button={button} wrapperStyle={{ whiteSpace: 'nowrap' }}>
      <Heading5 m={0} px={sm} py={xs}>
        {t('t600')}
      </Heading5>
      <CheckLine
        testId="diagnosticLog-filterDebug-showDebug-checkbox"
        name="showDebug"
        label={t('t3042')}
        checked={showDebug}
        onChange={onShowDebugChange}
      />
    </DotsDropdownMenu>
  )
}
