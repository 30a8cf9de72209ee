import { ProgressBar } from '@/design/components/progress/ProgressBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import type { UpdateType } from '@/unit/updates/updateTypes'
import { UnitVersionPanel } from '../versions/UnitVersionPanel'

export interface UnitUpdateProgressRowProps {
  unit: UnitRecord
  updateType: UpdateType
  progressText?: string
  /** From 0 to 100. */
  progressBarCompletion: number
  isCompleted?: boolean
  isFailed?: boolean
  /** Where it is known, the unit is not asked for it: it may have forgotten the session. */
  installedVersion?: string
}

const ICON_SIZE = 32

/** A bar while the unit is being updated; afterwards its versions, and how it ended. */
export function UnitUpdateProgressRow({
  unit,
  updateType,
  progressText,
  progressBarCompletion,
  isCompleted,
  isFailed,
  installedVersion,
}: UnitUpdateProgressRowProps) {
  const theme = useTheme()
  const { palette } = theme
  const { xxs, xs } = spacingPx(theme)

  return (
    <Div display="flex" alignItems="center" width="100%" minHeight="62px">
      <Div flex="none" width={`${ICON_SIZE}px`} mr={xs}>
        {isCompleted && (
          <Icon glyph={ICON.CHECK_CIRCLE} size={ICON_SIZE} color={palette.success.main} />
        )}
        {isFailed && <Icon glyph={ICON.ERROR_CIRCLE} size={ICON_SIZE} color={palette.error.main} />}
      </Div>
      {isCompleted || isFailed ? (
        <Div flex="1" minWidth={0}>
          <UnitVersionPanel
            unit={unit}
            updateType={updateType}
            displayLatestVersion={false}
            showUpdateNotifications={false}
            overrideCurrentValue={installedVersion}
          />
          <Div
            role={isFailed ? 'alert' : 'status'}
            mt={xxs}
            color={isFailed ? palette.error.main : undefined}
            style={{ overflowWrap: 'anywhere' }}
          >
            {progressText}
          </Div>
        </Div>
      ) : (
        <Div flex="1" minWidth={0}>
          <Div mb={xxs} fontWeight="bold" color={palette.primary.main}>
            {getUnitLabelText(unit)}
          </Div>
          <ProgressBar progress={progressBarCompletion} text={progressText} />
        </Div>
      )}
    </Div>
  )
}
