import { useState } from 'react'
import { Link, useLocation, useNavigate } from 'react-router'
import { Button } from '../../foundation/buttons/Button'
import { HeaderMenuItem } from '../../foundation/buttons/HeaderMenuItem'
import { ICON } from '../../foundation/icons/glyphs'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { Heading2 } from '../../foundation/text/Headings'
import { AppLayout } from './AppLayout'
import { BrandLogo } from './BrandLogo'
import { Header } from './Header'
import { SideMenu, type SideMenuGroup } from './SideMenu'

const screens = [
  { title: 'Dashboard', to: '/', icon: { glyph: ICON.HOME } },
  { title: 'Equipment', to: '/equipment', icon: { glyph: ICON.NO_EQUIPMENT } },
  { title: 'Alarms', to: '/alarms', icon: { glyph: ICON.ALARM_URGENT } },
  { title: 'Schedules', to: '/schedules', icon: { glyph: ICON.CALENDAR } },
  { title: 'History', to: '/history', icon: { glyph: ICON.GRAPH } },
  {
    title: 'Configuration',
    to: '/configuration',
    icon: { glyph: ICON.SCREWDRIVER },
    showBanner: true,
    bannerText: 'Read-only',
  },
  {
    title: 'Device integration',
    to: '/integration',
    icon: { glyph: ICON.NO_EQUIPMENT },
    disabled: true,
    toolTipMessage: 'Not available on this unit',
  },
]
const tabs = ['Refrigeration', 'HVAC', 'Lighting', 'Energy', 'Miscellaneous']

// Stands for the window: the side menu is fixed to it.
const Screen = styled(Div)`
  contain: paint;
  outline: 1px solid #d8d8d9;
`

export function FrameWithSideMenu() {
  const { pathname } = useLocation()
  const navigate = useNavigate()
  const [isFetching, setFetching] = useState(false)
  const linkTo = (to: string) => ({ as: Link, to, active: pathname === to })
  const header = (
    <Header
      logo={<BrandLogo />}
      onRenderTopMenu={() => (
        <HeaderMenuItem {...linkTo('/')} title="Home" iconProps={{ glyph: ICON.HOME }} />
      )}
      topMenuItems={[
        { title: 'Alarm list', iconProps: { glyph: ICON.ALARM_URGENT }, ...linkTo('/alarms') },
        { title: 'User', iconOnly: true, iconProps: { glyph: ICON.USER }, ...linkTo('/user') },
      ]}
      showBackButton
      onBackButtonClick={() => navigate(-1)}
      bottomMenuItems={tabs.map((title) => ({
        title,
        ...linkTo(`/equipment/${title}`),
        metaRender: title === 'HVAC' ? () => '(3)' : undefined,
      }))}
      withFeatchIndicator={{ infoWithFetch: 'Reading the unit', infoWithoutFetch: 'Up to date' }}
      isLoadingIndicatorVisible={isFetching}
    />
  )
  const groups = [{ items: screens.map((item) => ({ ...item, ...linkTo(item.to) })) }]
  return (
    <Screen height={560}>
      <AppLayout testId="frame" header={header} sideMenu={<SideMenu groups={groups} />}>
        <Div p={3} height={900}>
          <Heading2>Page</Heading2>
          <p>
            <output>{pathname}</output>
          </p>
          <Button variant="secondary" small onClick={() => setFetching(!isFetching)}>
            {isFetching ? 'End fetch' : 'Start fetch'}
          </Button>
        </Div>
      </AppLayout>
    </Screen>
  )
}

export function TopBarOnly() {
  return (
    <Screen height={130}>
      <AppLayout
        header={<Header logo={<BrandLogo showSlogan shadow />} />}
        isScrollableContent={false}
      >
        <Div p={3}>This content follows the header and does not scroll.</Div>
      </AppLayout>
    </Screen>
  )
}

export function PeekingSideMenu() {
  const [round, setRound] = useState(0)
  const groups: SideMenuGroup[] = [{ name: 'Screens', items: screens.slice(0, 3) }]
  return (
    <Screen height={320}>
      <Div height={50} display="flex" alignItems="center" justifyContent="end" px={3}>
        <Button variant="secondary" small onClick={() => setRound(round + 1)}>
          Peek again
        </Button>
      </Div>
      <SideMenu key={round} title="Store 42" groups={groups} />
    </Screen>
  )
}
