/*
 * Draws one entry of the root menu as an accordion section, with links to the entry's own
 * children. The children come from the shared menu tree; while the tree holds none, a poll asks
 * the unit for them and an effect hands the answer to the tree, so the links are drawn from the
 * tree and not from the answer. The tree also gives the current path, which decides what is marked
 * as active. Whether the section is open is not decided here: that state is passed on to the
 * accordion section as it came.
 */
import { useLayoutEffect } from 'react'
import { Link } from 'react-router'
import {
  AccordionSection,
  type AccordionSectionProps,
} from '@/design/components/accordion/AccordionSection'
import { SkeletonBar } from '@/design/components/page-state/Skeleton'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { Div, Span } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { darken, lighten } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { fetchConfigurationList } from '@/unit/menus/listPage'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import { toMenuPath } from '@/unit/menus/menuPath'
import { getMenuItems, toRootEntryPath } from '@/unit/menus/menuTree'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useConfiguration } from '../state/ConfigurationProvider'
import { useMenuTree } from '../state/MenuTreeProvider'

/**
 * Of the three accordion properties the menu itself sets only `name`. All three must reach
 * `AccordionSection`, which is why they are collected in `section` and spread there.
 */
interface ConfigurationMenuGroupProps
  extends Pick<AccordionSectionProps, 'name' | 'isOpen' | 'onToggle'> {
  item: ConfigurationMenuItem
  unit: UnitRecord
}

export function ConfigurationMenuGroup({ item, unit, ...section }: ConfigurationMenuGroupProps) {
  const theme = useTheme()
  const { route } = useConfiguration()
  const { tree, path } = useMenuTree()
  const { entries, isLoading } = useChildEntries(item.id, unit)
  const { palette } = theme
  // The empty default keeps `toLowerCase` below from failing on an entry without a label.
  const { label = '' } = item
  const hasChildren = entries.length > 0
  // The path holds the ids of each level, so the entry stays active while a list further down is
  // shown.
  const isActive = path.includes(item.id)
  // An entry with children is only on the way to the page, so it gets a muted mark; the primary
  // colour is left to the link of the page itself. An entry without children is the page, and
  // takes that colour.
  const activeMark = hasChildren ? darken(palette.common.bg, 0.15) : palette.primary.main

  const heading = (isOpen: boolean) => (
    <Heading
      testId="configuration-menuGroup-accordion"
      borderLeft={`3px solid ${isActive ? activeMark : 'transparent'}`}
      fontWeight={isActive ? theme.typography.fontWeightBold : undefined}
    >
      {isLoading ? (
        <SkeletonBar height={24} width="100%" opacity={0.5} />
      ) : (
        <Span testId={`configuration-menu-${label.toLowerCase()}`}>{label}</Span>
      )}
      {hasChildren && (
        <Div testId="configuration-menuGroup-button" display="flex" flex="none">
          <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
        </Div>
      )}
    </Heading>
  )

  // Only one element should be announced as the current page: the header when it has no children,
  // otherwise the matching link. `aria-expanded` is left undefined without children, so that a
  // plain entry is not announced as something that opens.
  return (
    <AccordionSection
      {...section}
      renderHeader={heading}
      headerAria={{
        'aria-label': label,
        'aria-busy': isLoading,
        'aria-expanded': hasChildren ? section.isOpen : undefined,
        'aria-current': isActive && !hasChildren && 'page',
      }}
      styles={{
        root: { borderTop: 'none', borderBottom: `1px solid ${palette.divider}` },
        sectionHeader: { bg: isActive ? palette.common.bg : palette.common.white },
        sectionContent: { p: 0 },
      }}
    >
      {hasChildren && (
        <Div testId="configuration-menugroup-panel-accordion">
          {entries.map(({ id, label = '' }) => (
            <ConfigurationMenuLink
              key={id}
              as={Link}
              to={toMenuPath(route, [...toRootEntryPath(tree, item.id), id])}
              aria-current={isActive && path.includes(id) && 'page'}
              data-testid={`config-menu-item-${label.toLowerCase()}`}
            >
              {label}
            </ConfigurationMenuLink>
          ))}
        </Div>
      )}
    </AccordionSection>
  )
}

/** After a failed read the entry has none: choosing it reads again, and shows the failure. */
function useChildEntries(menuId: string, unit: UnitRecord) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { cachedDevices } = useConfiguration()
  const { tree, learnMenu } = useMenuTree()
  const entries = getMenuItems(tree, menuId)
  // Once the tree has children the poll key turns false and the reading stops. The excluded menu
  // is not asked for children from here.
  const isWanted = entries.length === 0 && menuId !== ConfigurationMenuId.INFO_SOFTWARE

  // The first member of the key is only a name and is dropped; the others are the arguments of
  // `fetchConfigurationList`, so their order must match its parameters.
  const { data: tabs, error } = usePoll(
    isWanted && ['menu entries', url, unit, menuId, user, cachedDevices],
    async ([, ...key]) => (await fetchConfigurationList(key)).tabs,
    // The label must not turn into a skeleton again for each unit that is chosen.
    { keepsPreviousData: true },
  )
  // A layout effect runs before the browser paints, so the user does not first see the label
  // without its links.
  useLayoutEffect(() => {
    if (tabs) learnMenu(menuId, { tabs })
  }, [menuId, tabs, learnMenu])

  // An empty answer ends the loading too, since an empty array is truthy: `entries` has length 0
  // and `isWanted` stays true, but `!tabs` is false, and the label appears without a chevron.
  return { entries, isLoading: isWanted && !tabs && !error }
}

const Heading = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  boxSizing: 'border-box',
  minHeight: 50,
  py: spacingPx(theme).xxs,
  px: spacingPx(theme).sm,
  fontSize: theme.typography.fontSize,
}))`
  gap: ${({ theme }) => theme.spacing.xs}px;
  overflow-wrap: anywhere;
`

/**
 * The left border is 3px wide in each state and only changes colour, so the text does not shift.
 * The rule for the current page must follow the hover rule: both weigh the same, and the later one
 * keeps the primary border under the pointer.
 */
const ConfigurationMenuLink = styled('a')`
  display: flex;
  align-items: center;
  box-sizing: border-box;
  min-height: 48px;
  padding: ${({ theme: { spacing } }) => `${spacing.xxs}px ${spacing.sm}px`};
  padding-left: ${({ theme }) => theme.spacing.xxlg}px;
  border-left: 3px solid ${({ theme }) => darken(theme.palette.common.bg, 0.15)};
  color: ${({ theme }) => theme.palette.text.secondary};
  text-decoration: none;
  overflow-wrap: anywhere;

  &:hover {
    border-color: ${({ theme }) => darken(theme.palette.common.bg, 0.35)};
    color: ${({ theme }) => theme.palette.text.primary};
  }
  &[aria-current='page'] {
    border-color: ${({ theme }) => theme.palette.primary.main};
    background: ${({ theme }) => lighten(theme.palette.primary.main, 0.9)};
    color: ${({ theme }) => theme.palette.text.primary};
    font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  }
  ${innerFocusRing}
`
