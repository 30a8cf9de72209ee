/*
 * Turns the present situation into the tiles of the side menu. TILES describes them in display
 * order; buildSideMenuGroups drops those whose isPresent says no and hands the others to
 * toMenuItem, which translates them and works out the active, read-only and disabled states. A
 * tile's feature flag is not judged here: it travels along on the item, for the caller to filter
 * by.
 */
import { Link } from 'react-router'
import { ICON } from '@/design/foundation/icons/glyphs'
import type { FlagName } from '@/runtime/flags/flagClient'
import { routes } from '@/runtime/routing/routes'
import type { LoginUser } from '@/unit/session/user'
import { isUnitGeneration } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { isG08OrNewer } from '../../routes/guards'
import type { NavMenuItem } from '../navMenuItem'

/** All that decides which tiles the side menu has, and in what state. */
export interface MenuSituation {
  pathname: string
  units: readonly Pick<UnitRecord, 'software'>[]
  user: Pick<LoginUser, 'authtype'> | null
  /** Read as screens read them: with the overrides of an experimental build. */
  screenFlags: Record<WriteFlag | 'DeviceIntegration', boolean>
  isExperimental: boolean
  scadaStorageKind: string | undefined
  /** The page came from a unit's own Wi-Fi. */
  isOnAccessPoint: boolean
  t: (key: string) => string
}

/**
 * Off means read-only, not gone: toMenuItem adds a banner to the tile and leaves its link alone. A
 * flag added here also needs a value in the screenFlags that useSideMenuGroups passes.
 */
type WriteFlag =
  'DeviceConfigurationWrite' | 'AlarmManagementWrite' | 'SCADAEdit' | 'SystemConfigurationWrite'

type TileItem = Omit<NavMenuItem, 'bottom'>

interface Tile {
  /** A message key. */
  title: string
  to: string
  glyph: string
  flag?: FlagName
  /** While it is off, the tile is marked as read-only. */
  writeFlag?: WriteFlag
  isPresent?: (situation: MenuSituation) => boolean
  /** The key of the message that says why the tile is disabled, if it is. */
  whyDisabled?: (situation: MenuSituation) => string | false
}

const { pages } = routes

const TILES: Tile[] = [
  { title: 't346', to: pages.home, glyph: ICON.HOME },
  {
    title: 't895',
    to: pages.equipment.listPath,
    glyph: ICON.NO_EQUIPMENT,
    flag: 'Equipment',
    writeFlag: 'DeviceConfigurationWrite',
  },
  {
    title: 't152',
    to: pages.alarms.listActivePath,
    glyph: ICON.ALARM_URGENT,
    flag: 'AlarmManagement',
    writeFlag: 'AlarmManagementWrite',
  },
  { title: 't37', to: pages.schedules.listPath, glyph: ICON.CALENDAR, flag: 'ScheduleView' },
  { title: 't153', to: pages.history.listPath, glyph: ICON.GRAPH, flag: 'History' },
  {
    title: 't3036',
    to: pages.reports,
    glyph: ICON.REPORTS,
    flag: 'Reports',
    isPresent: isG08OrNewer,
  },
  {
    title: 't653',
    to: pages.files.listPath,
    glyph: ICON.LIST_VIEW_BORDERED,
    isPresent: (situation) => situation.isExperimental && isG08OrNewer(situation),
  },
  {
    title: 't2203',
    to: pages.graphicEditor.listPath,
    glyph: ICON.GRAPHICEDIT,
    flag: 'SCADAViewWright',
    writeFlag: 'SCADAEdit',
    // An azure storage is enough by itself, while an xml one also needs the check for G09 to pass.
    // With another kind, or undefined, the tile is missing.
    isPresent: ({ scadaStorageKind: kind, units }) =>
      kind === 'azure' || (kind === 'xml' && isUnitGeneration(units, ['G09'])),
    whyDisabled: ({ isOnAccessPoint }) => isOnAccessPoint && 't3880',
  },
  {
    title: 't156',
    to: pages.configuration,
    glyph: ICON.SCREWDRIVER,
    flag: 'SystemConfiguration',
    writeFlag: 'SystemConfigurationWrite',
    isPresent: canConfigure,
  },
  {
    title: 't2261',
    to: pages.system.home,
    glyph: ICON.SOFTWARE_UPDATE,
    isPresent: ({ units }) => isUnitGeneration(units, ['G09', 'G10'], true),
  },
  {
    title: 't3299',
    to: pages.deviceIntegration,
    glyph: ICON.NO_EQUIPMENT,
    flag: 'DeviceConfiguration',
    whyDisabled: ({ screenFlags }) => !screenFlags.DeviceIntegration && 't3213',
  },
]

export function buildSideMenuGroups(situation: MenuSituation): { items: TileItem[] }[] {
  // A tile without isPresent is kept: the optional call gives undefined, which becomes true.
  const tiles = TILES.filter(({ isPresent }) => isPresent?.(situation) ?? true)
  return [{ items: tiles.map((tile) => toMenuItem(tile, situation)) }]
}

function toMenuItem(tile: Tile, situation: MenuSituation): TileItem {
  const { to, glyph, flag, writeFlag } = tile
  const { pathname, screenFlags, t } = situation
  const title = t(tile.title)
  const reason = tile.whyDisabled?.(situation)
  // The home tile needs an exact match; the others need only occur in the path, so they stay
  // active on pages whose path continues their own. A tile with a reason gets a tooltip in place
  // of as and to, and so leads nowhere.
  return {
    key: title,
    title,
    flag,
    icon: { glyph },
    active: to === pages.home ? pathname === to : pathname.includes(to),
    ...(writeFlag && !screenFlags[writeFlag] && { showBanner: true, bannerText: t('t3312') }),
    ...(reason ? { disabled: true, toolTipMessage: t(reason) } : { as: Link, to }),
  }
}

/** The eight lowest bits of the access mask are the rights to configure. */
function canConfigure({ user }: MenuSituation) {
  // Without a user this is NaN, which & turns into 0, so the tile is hidden. "255" gives 255 and
  // shows it; "256" has none of these bits, gives 0 and hides it.
  return (Number(user?.authtype) & 0xff) !== 0
}
