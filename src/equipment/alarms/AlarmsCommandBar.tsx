import { useTranslation } from 'react-i18next'
import { DropdownMenu } from '@/design/components/dropdown/DropdownMenu'
import { CheckLine } from '@/design/components/fields/CheckLine'
import { Button } from '@/design/foundation/buttons/Button'
import { CommandBar, type CommandItem } from '@/design/foundation/buttons/CommandBar'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Heading5 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { ACTION_NUMBERS } from '@/runtime/alarms/alarmPreferences'
import { useFeatureFlag } from '@/runtime/flags/featureHub'

/** Of the command bar, and of the footer. Their buttons are squares. */
export const BAR_HEIGHT = 50

interface FilterProps {
  /** Action numbers. */
  selectedActionFilters: readonly string[]
  onActionFilterChange: (filters: readonly string[]) => void
  isLoading: boolean
}

interface AlarmsCommandBarProps extends FilterProps {
  isAlarmsAcknowledgeButton: boolean
  onOpenAlarmsAcknowledgeModal: () => void
  onAlarmsExportClick: () => void
  onRefreshClick: () => void
}

export function AlarmsCommandBar(props: AlarmsCommandBarProps) {
  const { t } = useTranslation()
  const canWrite = useFeatureFlag('AlarmManagementWrite')
  const command = (label: string, glyph: string, onClick: () => void): CommandItem => ({
    key: label,
    text: t(label),
    iconProps: { glyph },
    iconOnly: true,
    disabled: props.isLoading,
    keepsFocus: true,
    tooltipProps: { placement: 'left' },
    onClick,
  })

  return (
    <CommandBar
      testId="alarms-commandBar"
      styles={{
        root: { height: BAR_HEIGHT, minHeight: BAR_HEIGHT, zIndex: 3 },
        item: { width: BAR_HEIGHT },
      }}
      items={[{ key: 'filter', onRender: () => <ActionFilter {...props} /> }]}
      farItems={[
        {
          ...command('t15', ICON.CLEAR_ALARM, props.onOpenAlarmsAcknowledgeModal),
          disabled: !canWrite || !props.isAlarmsAcknowledgeButton || props.isLoading,
          tooltipProps: { placement: 'left', message: t(canWrite ? 't15' : 't3213') },
        },
        command('t313', ICON.SHARE, props.onAlarmsExportClick),
        command('t60', ICON.REFRESH, props.onRefreshClick),
      ]}
    />
  )
}

export function toFilterId(actionNumber: string) {
  return `action${actionNumber}`
}

function ActionFilter(props: FilterProps) {
  const { selectedActionFilters: selected, onActionFilterChange, isLoading } = props
  const { t } = useTranslation()
  const theme = useTheme()
  const { xs, sm } = spacingPx(theme)
  const isFiltering = selected.length > 0
  const button = (
    <Button
      variant="tertiary"
      aria-label={t('t600')}
      iconProps={{
        glyph: ICON.FILTER,
        color: isFiltering ? theme.palette.text.primary : undefined,
      }}
      active={isFiltering}
      disabled={isLoading}
      size={BAR_HEIGHT}
      p={0}
      borderRadius={0}
    />
  )
  return (
    <Tooltip message={t('t600')} placement="right">
      <DropdownMenu button={button}>
        <Heading5 m={0} px={sm} py={xs}>
          {t('t600')}
        </Heading5>
        {ACTION_NUMBERS.map(String).map((number) => (
          <CheckLine
            key={number}
            name={toFilterId(number)}
            label={`${t('t599')} ${number}`}
            checked={selected.includes(number)}
            onChange={(isChecked) =>
              onActionFilterChange(
                isChecked ? [...selected, number] : selected.filter((other) => other !== number),
              )
            }
          />
        ))}
      </DropdownMenu>
    </Tooltip>
  )
}
