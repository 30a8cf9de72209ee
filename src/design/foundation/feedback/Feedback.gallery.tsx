/*
 * Shows the feedback components in their main variants, one exported function per group, for
 * viewing side by side. The examples are static except for the badges, which share a counter. The
 * tooltips and the closable alert keep their own state.
 */
import { useState } from 'react'
import { Button } from '../buttons/Button'
import { ICON } from '../icons/glyphs'
import { Icon } from '../icons/Icon'
import { Div } from '../styling/primitives'
import { colors } from '../theme/colors'
import { SpinnerSize } from '../theme/spinnerSize'
import { Alert } from './Alert'
import { Badge } from './Badge'
import { EmptyState } from './EmptyState'
import { LoadingOverlay } from './LoadingOverlay'
import { Spinner } from './Spinner'
import { Tooltip } from './Tooltip'

const PLACEMENTS = ['top', 'bottom', 'left', 'right'] as const
/**
 * Repeats the glyph names of the illustrations by hand; a new picture has to be added here to be
 * shown.
 */
const PICTURES = ['no-places', 'no-content', 'wait', 'no-power', 'no-graph'] as const
const { xxSmall, xSmall, small, medium, large } = SpinnerSize

/**
 * The first four open on hover, focus or touch. The next is held open by isVisible and has a wider
 * gap and its own colour, which the arrow takes over too. The last has the warning layout with a
 * fixed width.
 */
export function Tooltips() {
  return (
    <Div className="gallery-row" py="48px" justifyContent="center">
      {PLACEMENTS.map((placement) => (
        <Tooltip
          key={placement}
          testId={placement}
          placement={placement}
          message="Starts a defrost"
        >
          <Button variant="tertiary-outlined" small>
            {placement}
          </Button>
        </Tooltip>
      ))}
      <Tooltip
        isVisible
        message="Always shown"
        additionalGap="4px"
        styles={{ bubble: { bg: colors.deepBlue[100] } }}
      >
        <Icon glyph={ICON.INFO_CIRCLE} />
      </Tooltip>
      <Tooltip
        warning
        warningWidth={130}
        placement="bottom"
        message="The clock of this unit is off"
      >
        <Icon glyph={ICON.WARNING} />
      </Tooltip>
    </Div>
  )
}

/**
 * The closable alert vanishes on a click and returns when the gallery is mounted again. The last
 * one has no type, so its frame is grey while its icon still shows.
 */
export function Alerts() {
  return (
    <Div maxWidth={560}>
      <Alert type="success" message="The schedule was saved." />
      <Alert type="info" message="A software update is available." props={{ icon: { size: 24 } }} />
      <Alert
        type="warning"
        closable
        message="Two units run different software versions. Some screens may be missing until both are updated."
      />
      <Alert type="error" message="The unit does not answer." showIcon={false} />
      <Alert icon={ICON.LOCK} message="No type, an icon of its own." />
    </Div>
  )
}

/**
 * The size's name, looked up in SpinnerSize, serves as the label. The white ring needs the dark
 * box behind it. The last box is positioned because the overlay is placed against its nearest
 * positioned ancestor, and its height of 100 equals the overlay's default.
 */
export function Spinners() {
  return (
    <div className="gallery-row">
      {[xxSmall, xSmall, small, medium, large].map((size) => (
        <Spinner key={size} size={size} label={SpinnerSize[size]} />
      ))}
      <Spinner color={colors.deepBlue[100]} isInline label="Inline, coloured" />
      <Spinner stopAnimation label="Stopped" />
      <Div bg={colors.black[80]} p={3}>
        <Spinner isTransparent />
      </Div>
      <Div position="relative" width={160} height={100}>
        The rows of a table stay faintly visible while new ones load.
        <LoadingOverlay />
      </Div>
    </div>
  )
}

/**
 * The button raises the count in four other places as well. The badges stay mounted meanwhile, so
 * they change their number without popping in again. The badge without props shows as a dot.
 */
export function Badges() {
  const [count, setCount] = useState(3)
  return (
    <div className="gallery-row">
      <Badge text="New" />
      <Badge text="New" size="sm" styles={{ root: { bg: colors.deepBlue[100] } }} />
      <Badge />
      <Badge text={count} isRound />
      <Badge text={count} isRound size="sm" />
      <Badge text={count} isRound iconOnly>
        <Icon glyph={ICON.BELL} size={32} />
      </Badge>
      <Badge text={count}>
        <Button variant="secondary" small onClick={() => setCount(count + 1)}>
          One more
        </Button>
      </Badge>
    </div>
  )
}

/**
 * The children above start to fade in at 200, 280 and 360 milliseconds. The row below uses the
 * illustrations directly, outside an EmptyState, so they appear at once.
 */
export function EmptyStates() {
  return (
    <>
      <EmptyState animationDelay={200}>
        <EmptyState.InfoIcon glyph="no-content" />
        <EmptyState.Title>No schedules</EmptyState.Title>
        <EmptyState.SubTitle>Add one to switch the lights by time.</EmptyState.SubTitle>
      </EmptyState>
      <Div className="gallery-row" justifyContent="center" color={colors.black[60]} mt={3}>
        {PICTURES.map((glyph) => (
          <EmptyState.InfoIcon key={glyph} glyph={glyph} />
        ))}
      </Div>
    </>
  )
}
