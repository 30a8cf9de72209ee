/*
 * Shows buttons, tiles, command bars and header items in their various states, one exported
 * component per example. Where a click matters, local state or the current path is drawn next to
 * the controls, so that its effect can be seen. The examples with links read the location through
 * a hook and therefore have to be rendered inside a router.
 */
import { useState } from 'react'
import { Link, useLocation } from 'react-router'
import { Spinner } from '../feedback/Spinner'
import { ICON } from '../icons/glyphs'
import { Div } from '../styling/primitives'
import { colors } from '../theme/colors'
import { SpinnerSize } from '../theme/spinnerSize'
import { Button } from './Button'
import { CommandBar, CommandBarContainer } from './CommandBar'
import { HeaderMenuItem } from './HeaderMenuItem'
import { TileButton } from './TileButton'

/**
 * `as const` keeps the literal names; a plain array of strings would not fit the `variant` prop.
 */
const VARIANTS = [
  'default',
  'strong',
  'primary',
  'secondary',
  'tertiary',
  'tertiary-outlined',
] as const
const SAVE = { glyph: ICON.SAVE }

/**
 * The last button of each row has an icon but no children, so `Button` takes it as icon-only. With
 * neither text nor tooltip to name it, it has to bring its own `aria-label`.
 */
export function Variants() {
  return VARIANTS.map((variant) => (
    <Div key={variant} className="gallery-row" mb={2}>
      <Button variant={variant} width={150}>
        {variant}
      </Button>
      <Button variant={variant} active>
        Active
      </Button>
      <Button variant={variant} disabled>
        Disabled
      </Button>
      <Button variant={variant} iconProps={SAVE}>
        Save
      </Button>
      <Button variant={variant} iconProps={SAVE} aria-label="Save" small />
    </Div>
  ))
}

/**
 * The circle relies on the icon-only case, which pads all four sides alike, so that the 50% radius
 * gives a round shape. The spinner is a component and no glyph, so it goes in as `frontComponent`.
 * `textCenter` shows on the block button because that one is wider than its content.
 */
export function SizesAndShapes() {
  return (
    <div className="gallery-row">
      <Button variant="primary" small>
        Small
      </Button>
      <Button variant="primary">Default</Button>
      <Button variant="primary" large>
        Large
      </Button>
      <Button variant="strong" shape="circle" iconProps={{ glyph: ICON.ADD }} aria-label="Add" />
      <Button
        variant="secondary"
        frontComponent={<Spinner size={SpinnerSize.xSmall} isTransparent />}
      >
        Saving
      </Button>
      <Button variant="tertiary-outlined" block textCenter iconProps={SAVE}>
        Block, centred text
      </Button>
    </div>
  )
}

/**
 * The disabled button shares its handler with the Refresh button, so a count that rises on Defrost
 * would mean that a disabled button still reacts. Refresh has no `aria-label` here: `Button` takes
 * the name from the tooltip's message. Following the Alarms link changes the path in the output.
 */
export function TooltipsAndLinks() {
  const [count, setCount] = useState(0)
  const raise = () => setCount(count + 1)
  return (
    <div className="gallery-row">
      <div>
        <Button
          variant="primary"
          disabled
          toolTip={{ message: 'Needs supervisor access', placement: 'bottom' }}
          onClick={raise}
        >
          Defrost
        </Button>
      </div>
      <div>
        <Button
          variant="tertiary"
          iconProps={{ glyph: ICON.REFRESH }}
          toolTip={{ message: 'Refresh' }}
          onClick={raise}
        />
      </div>
      <Button variant="secondary" as={Link} to="/alarms">
        Alarms
      </Button>
      <output>{`${count} clicks at ${useLocation().pathname}`}</output>
    </div>
  )
}

/**
 * The tiles differ in one respect each: a plain one, a long title, a banner and a disabled one.
 * All get the same kind of handler, so the output would also name the disabled tile if its click
 * came through.
 */
export function Tiles() {
  const [chosen, setChosen] = useState('nothing')
  // Titles have to differ, since they serve as React keys and as the text of the chosen tile.
  const tiles = [
    { title: 'Refrigeration', icon: { glyph: ICON.REFRIGERATION, size: 40 } },
    {
      title: 'Copy the settings of one rooftop unit to all the others',
      icon: { glyph: ICON.HVAC_COPY, size: 40 },
    },
    {
      title: 'Lighting',
      icon: { glyph: ICON.LIGHTING, size: 40 },
      showBanner: true,
      bannerText: 'Beta',
    },
    { title: 'Meters', icon: { glyph: ICON.METER, size: 40 }, isDisabled: true },
  ]
  return (
    <div className="gallery-row">
      {tiles.map((tile) => (
        <Div key={tile.title} position="relative" width={150} height={130} bg="white">
          <TileButton {...tile} onClick={() => setChosen(tile.title)} />
        </Div>
      ))}
      <output>Chosen: {chosen}</output>
    </div>
  )
}

/**
 * Items on both sides write their label to the same state, so the line below the bar tells which
 * command ran last.
 */
export function Commands() {
  const [last, setLast] = useState('none')
  // The label doubles as the key, so it must be unique among its neighbours. Anything spread or
  // written after the call, such as `disabled`, overrides or adds to these props.
  const command = (text: string, glyph: string) => ({
    key: text,
    text,
    iconProps: { glyph },
    onClick: () => setLast(text),
  })
  // `as const` keeps `'left'` a literal, which a placement type needs; otherwise it would widen to
  // a string.
  const iconOnly = {
    iconOnly: true,
    tooltipProps: { placement: 'left' },
    styles: { root: { width: 50 } },
  } as const
  return (
    <>
      <CommandBar
        items={[
          command('Add', ICON.ADD),
          command('Export', ICON.DOWNLOAD),
          { ...command('Delete', ICON.TRASH), disabled: true },
        ]}
        farItems={[
          { ...command('Undo', ICON.UNDO), ...iconOnly, disabled: true },
          { ...command('Settings', ICON.COG), ...iconOnly },
        ]}
      />
      <p>Last command: {last}</p>
    </>
  )
}

/**
 * The first bar holds links on a dark background, the second a toggle and items with `bottom`. The
 * toggle's glyph, active state and `aria-expanded` all come from `isMenuOpen`, so they cannot
 * disagree. The disabled Reports item would open the menu, which makes a click that gets through
 * visible.
 */
export function HeaderItems() {
  const { pathname } = useLocation()
  const [isMenuOpen, setMenuOpen] = useState(false)
  // Active only on an exact match: at `/site/1` the `/site` item is not active. At `/` both Home
  // and Dashboard are.
  const link = (to: string) => ({ as: Link, to, active: pathname === to })
  return (
    <>
      <CommandBarContainer bg={colors.black[80]} color="white">
        <HeaderMenuItem {...link('/')} title="Home" iconProps={{ glyph: ICON.HOME }} />
        <HeaderMenuItem
          {...link('/alarms')}
          title="Alarms"
          iconProps={{ glyph: ICON.ALARM_URGENT }}
          showBadge
          badgeText="12"
        />
        <HeaderMenuItem {...link('/user')} iconProps={{ glyph: ICON.USER }}>
          Supervisor
        </HeaderMenuItem>
        <HeaderMenuItem {...link('/help')} isDisabled>
          Help
        </HeaderMenuItem>
      </CommandBarContainer>
      <CommandBarContainer height={50}>
        <HeaderMenuItem
          bottom
          isToggle
          isToggleActive={isMenuOpen}
          title="Menu"
          aria-expanded={isMenuOpen}
          iconProps={{ glyph: isMenuOpen ? ICON.CLOSE : ICON.MENU }}
          onClick={() => setMenuOpen(!isMenuOpen)}
        />
        <HeaderMenuItem bottom {...link('/')}>
          Dashboard
        </HeaderMenuItem>
        <HeaderMenuItem bottom {...link('/site')}>
          Site view
        </HeaderMenuItem>
        <HeaderMenuItem bottom isDisabled onClick={() => setMenuOpen(true)}>
          Reports
        </HeaderMenuItem>
      </CommandBarContainer>
      <p>At {pathname}</p>
    </>
  )
}
