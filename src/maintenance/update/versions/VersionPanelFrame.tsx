import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { DisplayDataItem } from '@/design/components/forms/DisplayDataItem'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { getEntryLabel, isUnit, type SiteEntry } from '@/runtime/site/siteEntries'
import type { compareSoftwareVersions } from '@/unit/updates/compareVersions'
import type { UpdateType } from '@/unit/updates/updateTypes'

/** What the panels of both generations take. */
export interface VersionPanelProps {
  unit: SiteEntry
  updateType: UpdateType
  displayCurrentVersion?: boolean
  /** The unit's label as a heading. */
  showUnitInfo?: boolean
  /** An icon that tells whether an update is due. */
  showUpdateNotifications?: boolean
  /** The same in words, after the label of the current version. */
  showUpdateNotificationText?: boolean
}

interface VersionLine {
  value?: string
  isLoading?: boolean
  toolTipMessage?: ReactNode
}

interface VersionPanelFrameProps extends VersionPanelProps {
  /** Names a part of the software in both labels. Without it, they speak of the unit. */
  word?: string
  /** "larger" when an update is due. */
  comparison?: ReturnType<typeof compareSoftwareVersions>
  current: VersionLine
  latest: VersionLine | false
  testIds: { heading?: string; block?: string; lines: string }
}

export function VersionPanelFrame(props: VersionPanelFrameProps) {
  const { unit, word, comparison, displayCurrentVersion = true, latest, testIds } = props
  const { t } = useTranslation()
  const theme = useTheme()
  const { palette, typography } = theme
  const isDue = comparison === 'larger'
  const notice = isDue && props.showUpdateNotificationText ? ` (${t('t3072')})` : ''

  const isFailed = !isUnit(unit)
  const status = isFailed
    ? { glyph: ICON.ERROR_CIRCLE, color: palette.error.main, label: t('t4521') }
    : isDue
      ? { glyph: ICON.WARNING, color: palette.warning.main, label: t('t3072') }
      : comparison && { glyph: ICON.CHECK_CIRCLE, color: palette.success.main, label: t('t4520') }

  const [currentLabel, latestLabel] = word
    ? [t('t3077', { updateType: word }), t('t3078', { updateType: word })]
    : [t('t5140'), t('t5141')]
  const drawLine = (label: string, line: VersionLine) => (
    <DisplayDataItem {...line} label={label} fallBackValue={t('t520')} />
  )

  return (
    <Div flex="1 1 0" minWidth={0} width="100%">
      {props.showUnitInfo && (
        <Div
          testId={testIds.heading}
          fontWeight={typography.fontWeightBold}
          color={palette.primary.main}
          wordWrap="break-word"
        >
          {getEntryLabel(unit)}
        </Div>
      )}
      <Div testId={testIds.block} display="flex" alignItems="center">
        {/* The room stays while the versions load, so that the lines do not jump. */}
        {(props.showUpdateNotifications || isFailed) && (
          <Div flex="none" size={24} mr={spacingPx(theme).xs} lineHeight={0}>
            {status && (
              <Div role="img" aria-label={status.label} title={status.label} color={status.color}>
                <Icon glyph={status.glyph} size={24} />
              </Div>
            )}
          </Div>
        )}
        <Div testId={testIds.lines} flex="1 1 0" minWidth={0}>
          {displayCurrentVersion && drawLine(currentLabel + notice, props.current)}
          {latest && drawLine(latestLabel, latest)}
        </Div>
      </Div>
    </Div>
  )
}
