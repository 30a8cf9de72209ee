import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { HeaderMenuItem } from '@/design/foundation/buttons/HeaderMenuItem'
import { Badge } from '@/design/foundation/feedback/Badge'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { useAlarm } from '@/runtime/alarms/AlarmProvider'
import { useFeatureFlag, useFeatureHub } from '@/runtime/flags/featureHub'
import { routes } from '@/runtime/routing/routes'
import type { AlarmSound } from '../alarm-sound/alarmSound'
import { InformationMenu } from './InformationMenu'
import { SettingsMenu } from './SettingsMenu'
import { UserMenu } from './UserMenu'

/** The right end of the upper bar. */
export function TopMenu({ sound, isAlarmsOnly }: { sound: AlarmSound; isAlarmsOnly?: boolean }) {
  const { client } = useFeatureHub()
  const hasInformation = useFeatureFlag('UnitInfos')
  return (
    <Div display="flex" flex="none" ml="auto">
      <MuteButton sound={sound} />
      {client.isEnabled('AlarmManagement') && <AlarmCount sound={sound} />}
      {!isAlarmsOnly && (
        <>
          {hasInformation && <InformationMenu />}
          <SettingsMenu sound={sound} />
          <UserMenu />
        </>
      )}
    </Div>
  )
}

function MuteButton({ sound }: { sound: AlarmSound }) {
  const { t } = useTranslation()
  const isAudible = useSyncExternalStore(sound.subscribe, sound.isAudible)
  return (
    <HeaderMenuItem
      as="button"
      title={t('t4010')}
      iconOnly
      iconProps={{ glyph: ICON.BUZZER_ON }}
      onClick={sound.mute}
      props={{ root: { testId: 'mute-alarm', display: isAudible ? 'flex' : 'none' } }}
    />
  )
}

/** Shows 0 while all standing alarms are acknowledged, and no number when there are none. */
function AlarmCount({ sound }: { sound: AlarmSound }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { xxs, xs, xlg } = spacingPx(theme)
  const { activeAlarmsRefs: active, ackedAlarmsRefs: acked } = useAlarm()
  // The circle grows into a pill for a long number.
  const badge = { width: 'auto', minWidth: 18, px: xxs, boxSizing: 'border-box' } as const
  return (
    <Div testId="layout-alarmCount-headerNavItem" role="status" position="relative">
      <HeaderMenuItem
        as={Link}
        to={routes.pages.alarms.listActivePath}
        title={t('t10')}
        iconOnly
        iconProps={{ glyph: ICON.ALARM_URGENT }}
      />
      {active.length + acked.length > 0 && (
        <Div
          position="absolute"
          top={xs}
          left={[xlg, `${4 * theme.spacing.xs}px`]}
          zIndex={1}
          display="flex"
          pointerEvents="none"
        >
          <Badge text={active.length} isRound styles={{ root: badge }} />
        </Div>
      )}
      <UnreadUnitsWarning sound={sound} />
    </Div>
  )
}

/** A count that has stopped changing, or changes without a sound, must not pass for a quiet site. */
function UnreadUnitsWarning({ sound }: { sound: AlarmSound }) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const uncounted = useAlarm().unreadUnits
  const unheard = useSyncExternalStore(sound.subscribe, sound.getUnreadUnits)
  const unreadUnits = [...new Set([...uncounted, ...unheard])]
  if (unreadUnits.length === 0) return null

  const text = t('t4018', { units: unreadUnits.join(', ') })
  return (
    <Div
      testId="layout-alarmCount-warning"
      role="img"
      aria-label={text}
      title={text}
      position="absolute"
      right="6px"
      bottom="6px"
      display="flex"
    >
      <Icon glyph={ICON.WARNING_FILLED} size={18} color={palette.warning.main} />
    </Div>
  )
}
