import { useTranslation } from 'react-i18next'
import { SystemTile } from '@/design/components/tiles/SystemTile'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { useApp } from '@/runtime/session/AppStateProvider'
import { isDesktopPackage, isEmbedded } from '@/runtime/settings/settings'
import { describeAnswer } from '@/runtime/site/describeAnswer'
import { HttpsUnitLinkNotice } from '@/runtime/site/HttpsUnitLinkNotice'
import { PrivateNetworkAccessWarning } from '@/runtime/site/PrivateNetworkAccessWarning'
import { isG08Unit, isUnit, useSiteEntries } from '@/runtime/site/siteEntries'
import { useUnit } from '@/runtime/site/UnitProvider'
import { AuthOutcome } from '@/unit/session/login'
import { isPrivateIpv4 } from '@/unit/site/networkWarnings'
import type { UnitNetwork, UnitRecord } from '@/unit/site/unitRecord'
import { UpdateType } from '@/unit/updates/updateTypes'
import { TimeLimitError } from '@/unit/wire/timeLimit'
import { Hm60SoftwareUnitInfo } from '../update/versions/Hm60SoftwareUnitInfo'
import { SystemSoftwareUnitInfo } from '../update/versions/SystemSoftwareUnitInfo'
import { UnitInfoList } from './UnitInfoList'

export interface SystemTileEntry {
  text: string
  icon: string
  action: () => void
  disabled: boolean
}

interface SoftwareUpdateCurrentInfoProps {
  alertText?: string
  tiles: readonly SystemTileEntry[]
  /** Leads to the desktop tool. */
  link?: string
}

/** What both sections of the system page show: every unit's versions, then the section's tiles. */
export function SoftwareUpdateCurrentInfo(props: SoftwareUpdateCurrentInfoProps) {
  const { alertText, tiles, link } = props
  const { t } = useTranslation()
  const { md } = spacingPx(useTheme())
  const { entries } = useSiteEntries()
  return (
    // The room below is for the last tiles' tooltips.
    <Div maxWidth={780} px={[md, null, '50px']} pt={[md, null, '47px']} pb="72px">
      <UnitInfoList
        units={entries}
        content={(entry) =>
          isUnit(entry) ? <Versions unit={entry} /> : <Failure network={entry} link={link} />
        }
      />
      {alertText && (
        <Alert
          type="warning"
          testId="warning-Alert"
          message={alertText}
          styles={{ root: { mt: md } }}
        />
      )}
      <Div
        display="flex"
        flexWrap="wrap"
        justifyContent={['center', 'flex-start']}
        mt="40px"
        style={{ gap: 42 }}
      >
        {tiles.map(({ text, icon, action, disabled }) => (
          <Div key={text} testId={`system-tile-button-${text}`}>
            <SystemTile
              {...{ icon, disabled }}
              title={text}
              onClick={action}
              accessMessage={t('t3213')}
              m={0}
            />
          </Div>
        ))}
      </Div>
    </Div>
  )
}

function Versions({ unit }: { unit: UnitRecord }) {
  const panel = { unit, showUpdateNotifications: true, showUpdateNotificationText: true }
  return (
    <Div testId="software-update-current-info">
      {isG08Unit(unit) ? (
        <Hm60SoftwareUnitInfo {...panel} updateType={UpdateType.Q47} />
      ) : (
        [UpdateType.SPK, UpdateType.LPK].map((type) => (
          <SystemSoftwareUnitInfo
            {...panel}
            key={type}
            updateType={type}
            showUnitInfo={false}
            displayLatestVersion={false}
          />
        ))
      )}
    </Div>
  )
}

function Failure({ network, link }: { network: UnitNetwork; link?: string }) {
  const theme = useTheme()
  return (
    <Div display="flex" fontSize={theme.typography.fontSizeSmall}>
      <Div mr={spacingPx(theme).xs} lineHeight={0} color={theme.palette.error.main}>
        <Icon glyph={ICON.ERROR_CIRCLE} size={24} />
      </Div>
      <Div minWidth={0} alignSelf="center">
        <Reason {...{ network, link }} />
      </Div>
    </Div>
  )
}

function Reason({ network, link }: { network: UnitNetwork; link?: string }) {
  const { t } = useTranslation()
  const [{ protocol }] = useApp()
  const failure = useUnit().failedNetworks.find((failed) => failed.network.addr === network.addr)
  // It was never asked, since there is no address to ask or to open.
  if (!failure) return t('t4310')

  const answer = describeAnswer(failure.error, t)
  if (answer) return answer
  // What a browser forbids, it forbids at once.
  const isForbidden = !(failure.error instanceof TimeLimitError)
  if (isForbidden && protocol !== 'http:') return <HttpsUnitLinkNotice network={network} />
  // Only pages from a web host are kept from private addresses.
  const isFromWebHost = !isEmbedded && !isDesktopPackage
  if (isForbidden && isFromWebHost && isPrivateIpv4(network.ip)) {
    return <PrivateNetworkAccessWarning link={link} />
  }
  return t(AuthOutcome.UNREACHABLE)
}
