import type { HeaderMenuItemProps } from '@/design/foundation/buttons/HeaderMenuItem'
import type { IconProps } from '@/design/foundation/icons/Icon'
import type { FlagClient, FlagName } from '@/runtime/flags/flagClient'

type HeaderFields = 'to' | 'as' | 'active' | 'iconProps' | 'bottom' | 'iconOnly'

/** One item of the upper bar, tab of the lower bar or tile of the side menu. */
export interface NavMenuItem
  extends Pick<HeaderMenuItemProps, HeaderFields | 'showBadge' | 'badgeText'> {
  key: string
  title: string
  props?: { root?: { testId?: string }; a?: { id?: string; testId?: string } }
  /** The layout leaves the item out while this flag is off. */
  flag?: FlagName
  /** The fields from here on are a tile's. */
  icon?: Pick<IconProps, 'glyph' | 'styles'>
  showBanner?: boolean
  bannerText?: string
  disabled?: boolean
  toolTipMessage?: string
}

/** Asks the client itself: the overrides of an experimental build do not count here. */
export function filterByFlag<Item extends NavMenuItem>(items: readonly Item[], client: FlagClient) {
  return items.flatMap(({ flag, ...item }) => (!flag || client.isEnabled(flag) ? [item] : []))
}
