/*
 * Draws the bar above a list from the menu tree and the current path: the way back, the label of
 * the parent, the tabs and the notes at the end. `getHeaderContent` decides which of the first
 * three appear, also by the size of the screen. The handlers keep no state and only navigate; the
 * bar changes when the tree context gives a new path.
 */
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { Button } from '@/design/foundation/buttons/Button'
import { CommandBarContainer } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { useUnitPreferences } from '@/runtime/site/UnitProvider'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { toMenuPath } from '@/unit/menus/menuPath'
import { getPathAbove, withTab } from '@/unit/menus/menuTree'
import { formatTime } from '@/unit/site/preferences'
import type { MenuLocationState } from '../menu/useMenuLocation'
import { useConfiguration } from '../state/ConfigurationProvider'
import { useMenuTree } from '../state/MenuTreeProvider'
import { HelpPanel } from './HelpPanel'
import { getHeaderContent } from './headerTabs'
import { SecurityHelpText } from './SecurityHelpText'

/** Says where in the menus the user is, and leads sideways and up. */
export function ConfigurationItemHeader({ updateTime }: { updateTime?: number }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const navigate = useNavigate()
  const { timeFormat } = useUnitPreferences()
  const { route } = useConfiguration()
  const { tree, path } = useMenuTree()
  const { tabs, hasBackButton, parent } = getHeaderContent(tree, path, useIsSmallScreen(), t)
  // Undefined for an empty path; then no tab is selected and the security help stays away.
  const activeId = path.at(-1)

  function goBack() {
    const above = getPathAbove(tree, path)
    // An empty path above means the menu itself. Without this flag `useMenuLocation` would take
    // the location for one that names no entry and lead straight on to the first, so the user
    // could not get back to the menu.
    const state: MenuLocationState = { usedBackButton: above.length === 0 }
    void navigate(toMenuPath(route, above), { state })
  }

  function changeTab(id: string) {
    // A click on the active tab is ignored, as it would add a second history entry for the same
    // place. Other tabs are pushed, so the browser's back button returns to the former one.
    if (id !== activeId) void navigate(toMenuPath(route, withTab(path, id)))
  }

  // The test id of the tabs depends on their number: a single one gives 'tab', two or more give
  // 'device'. The time is compared with undefined, so that a time of 0 would still be shown. The
  // box around the tabs has a minimum width of 0, which lets it shrink below its content in a
  // narrow bar.
  return (
    <CommandBarContainer
      testId="commandBar"
      flex="none"
      height={theme.shape.commandBarHeight}
      zIndex={theme.zIndex.header}
    >
      {hasBackButton && (
        <Button
          testId="configurationItemHeader-backButton-commandBarItem"
          variant="tertiary"
          aria-label={t('t116')}
          iconProps={{ glyph: ICON.CHEVRON_DOWN, rotate: 90 }}
          flex="none"
          width={50}
          height="100%"
          p={0}
          borderRadius={0}
          onClick={goBack}
        />
      )}
      {parent && (
        <ParentLabel testId={`configurationItemHeader-${parent.id}-commandBarItem`}>
          {parent.label}
        </ParentLabel>
      )}
      <Div display="flex" alignItems="center" flex="1 1 0" minWidth={0}>
        {tabs.length > 0 && (
          <Tabs
            testId={`configurationItemHeader-${tabs.length > 1 ? 'device' : 'tab'}-tabs`}
            value={activeId}
            onChange={changeTab}
            revealsActiveTab
            styles={{ root: { borderBottom: 'none' } }}
          >
            {tabs.map(({ id, label }) => (
              <Tab key={id} value={id} tab={label} />
            ))}
          </Tabs>
        )}
      </Div>
      {activeId === ConfigurationMenuId.SECURITY_TAB && (
        <HelpPanel title={t('t3585')}>
          <SecurityHelpText />
        </HelpPanel>
      )}
      {updateTime !== undefined && (
        <Note testId="configuration-Item-updated-time">
          {t('t354')}: {formatTime(timeFormat, updateTime)}
        </Note>
      )}
    </CommandBarContainer>
  )
}

/**
 * Neither shrinks nor wraps, so the tabs give way and the time stays readable.
 */
const Note = styled(Div).attrs(({ theme }) => ({
  alignSelf: 'center',
  flex: 'none',
  px: spacingPx(theme).md,
  fontFamily: theme.typography.fontFamily,
  fontSize: theme.typography.fontSizeSmall,
  color: theme.palette.text.secondary,
  whiteSpace: 'nowrap',
}))``

/**
 * Long labels are cut off at 30% of the bar. The ellipsis relies on the `nowrap` taken over from
 * `Note`.
 */
const ParentLabel = styled(Note).attrs(({ theme }) => ({
  maxWidth: '30%',
  pl: 0,
  pr: spacingPx(theme).sm,
  borderRight: `1px solid ${theme.palette.divider}`,
  overflow: 'hidden',
  textOverflow: 'ellipsis',
}))``
