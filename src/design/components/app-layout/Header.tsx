import type { MouseEvent, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { CommandBarContainer } from '../../foundation/buttons/CommandBar'
import { HeaderMenuItem, type HeaderMenuItemProps } from '../../foundation/buttons/HeaderMenuItem'
import { Spinner } from '../../foundation/feedback/Spinner'
import { Tooltip } from '../../foundation/feedback/Tooltip'
import { ICON } from '../../foundation/icons/glyphs'
import { Div } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { TabStrip } from '../../foundation/tabs/Tabs'
import { SpinnerSize } from '../../foundation/theme/spinnerSize'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import type { SideMenuControls } from './AppLayout'

export interface HeaderItem extends HeaderMenuItemProps {
  /** The item's identity among its siblings; by default its title. */
  key?: string
  title: string
  /** Content after the title. */
  metaRender?: (item: HeaderItem) => ReactNode
}

export interface HeaderProps extends SideMenuControls {
  /** Replaces the built top bar. */
  topNavBar?: ReactNode
  /** Replaces the built bottom bar. */
  bottomNavBar?: ReactNode
  hasSideMenu?: boolean
  topMenuItems?: HeaderItem[]
  bottomMenuItems?: HeaderItem[]
  showBackButton?: boolean
  onBackButtonClick?: (event: MouseEvent) => void
  logo?: ReactNode
  /** Content after the logo. */
  onRenderTopMenu?: (closeSideMenu?: () => void) => ReactNode
  /** Shows the fetch indicator, with these tooltips. */
  withFeatchIndicator?: { infoWithFetch: string; infoWithoutFetch: string }
  isLoadingIndicatorVisible?: boolean
  styles?: PartStyles<'root' | 'topNav' | 'bottomNav'>
  testId?: string
}

export function Header(props: HeaderProps) {
  const { zIndex } = useTheme()
  return (
    <Div
      as="header"
      testId={props.testId}
      position="relative"
      display="flex"
      flexDirection="column"
      width="100%"
      zIndex={zIndex.header}
      {...props.styles?.root}
    >
      {props.topNavBar ?? <TopBar {...props} />}
      {props.bottomNavBar ?? <BottomBar {...props} />}
    </Div>
  )
}

function TopBar({ logo, onRenderTopMenu, closeSideMenu, topMenuItems = [], styles }: HeaderProps) {
  const { palette } = useTheme()
  return (
    <CommandBarContainer bg={palette.black[80]} color={palette.common.white} {...styles?.topNav}>
      {logo}
      {onRenderTopMenu?.(closeSideMenu)}
      {topMenuItems.length > 0 && <Div flex="1 1 0" />}
      {topMenuItems.map((item) => (
        <Item key={item.key ?? item.title} item={item} />
      ))}
    </CommandBarContainer>
  )
}

function BottomBar({
  hasSideMenu,
  isSideMenuOpen,
  toggleSideMenu,
  bottomMenuItems = [],
  showBackButton,
  onBackButtonClick,
  withFeatchIndicator,
  isLoadingIndicatorVisible = false,
  styles,
}: HeaderProps) {
  const { t } = useTranslation()
  const { shape } = useTheme()
  if (!hasSideMenu && bottomMenuItems.length === 0) return null

  // The strip's wrapper takes over an item's click. The empty one left behind makes it a button.
  const active = bottomMenuItems.find((item) => item.active)
  const stripItems = bottomMenuItems.map(({ onClick, ...item }) => (
    <Item
      key={item.key ?? item.title}
      item={{ ...item, bottom: true, onClick: onClick && (() => {}) }}
      onClick={item.isDisabled ? undefined : onClick}
    />
  ))

  return (
    <CommandBarContainer as="nav" height={shape.headerBottomHeight} {...styles?.bottomNav}>
      {hasSideMenu && (
        <HeaderMenuItem
          bottom
          isToggle
          title="Menu"
          aria-expanded={isSideMenuOpen}
          // The open menu lies over this toggle and has its own.
          tabIndex={isSideMenuOpen ? -1 : 0}
          iconProps={{ glyph: isSideMenuOpen ? ICON.CLOSE : ICON.MENU }}
          props={{ root: { testId: 'menu' } }}
          onClick={toggleSideMenu}
        />
      )}
      {showBackButton && (
        <HeaderMenuItem
          bottom
          isToggle
          aria-label={t('t710')}
          iconProps={{ glyph: ICON.CHEVRON_DOWN, rotate: 90 }}
          props={{ root: { testId: 'back' } }}
          onClick={onBackButtonClick}
        />
      )}
      <TabStrip data={stripItems} {...(active && { selected: active.key ?? active.title })} />
      {withFeatchIndicator && (
        <Div display="flex" alignItems="center" justifyContent="center" flex="0 0 50px" ml="auto">
          <Tooltip
            placement="left"
            message={
              withFeatchIndicator[isLoadingIndicatorVisible ? 'infoWithFetch' : 'infoWithoutFetch']
            }
          >
            <Spinner
              isInline
              size={SpinnerSize.xSmall}
              color="#575756"
              stopAnimation={!isLoadingIndicatorVisible}
            />
          </Tooltip>
        </Div>
      )}
    </CommandBarContainer>
  )
}

/** `onClick` is for the strip, which reads it from the element. */
function Item({ item }: { item: HeaderItem; onClick?: HeaderItem['onClick'] }) {
  const { key, metaRender, ...props } = item
  return (
    <HeaderMenuItem {...props}>
      {metaRender ? (
        <span>
          {item.title} {metaRender(item)}
        </span>
      ) : (
        item.title
      )}
    </HeaderMenuItem>
  )
}
