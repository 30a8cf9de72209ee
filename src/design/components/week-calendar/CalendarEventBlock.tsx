/*
 * Draws one calendar event, either as the default block with its time markers or through the
 * event's own `onRender`, and puts a tooltip beside it. The press, click and hover handlers are
 * bundled in `getContainerProps`, which both ways of drawing receive. The tooltip hangs in a
 * separate lane over the same place; that lane lets the pointer through and is what the tooltip's
 * position is measured against. An event with `hover` set opens its tooltip by click and keeps it;
 * otherwise the tooltip follows the pointer and a click selects.
 */
import { type KeyboardEvent, type MouseEvent, memo, useRef, useState } from 'react'
import { focusRing } from '../../foundation/keyboard/focusRing'
import { isClickKey } from '../../foundation/keyboard/keyboardClick'
import { Div, type DivProps } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { CalendarTooltip } from './CalendarTooltip'
import type {
  CalendarEventRecord,
  EventBlockProps,
  EventRenderProps,
  VerticalPlace,
} from './calendarTypes'
import { blockStyle, tooltipPlace } from './placement'
import type { Point } from './slotSelector'
import { markerLabel, timeText } from './weekDates'

interface CalendarEventBlockProps extends EventBlockProps {
  /** Given where events can be resized. */
  onPress?: (event: CalendarEventRecord) => void
  onSelect?: (event: CalendarEventRecord) => void
}

/**
 * `memo` compares the props one by one by identity, so callers must keep `event`, `style` and the
 * callbacks the same between renders, or the blocks are redrawn during a drag.
 */
export const CalendarEventBlock = memo(function CalendarEventBlock({
  onPress,
  onSelect,
  ...props
}: CalendarEventBlockProps) {
  const { event, style, timeFormat } = props
  const { hover: opensOnClick, tooltipMessage } = event
  const [tooltip, setTooltip] = useState<{ left: number; top: number }>()
  // Filled only where the event has a `tooltipMessage`. Without one, `showTooltip` finds no frame
  // and returns early.
  const tooltipFrame = useRef<HTMLDivElement>(null)
  const hideTooltip = () => setTooltip(undefined)
  const select = () => onSelect?.(event)

  function showTooltip(pointer: Point) {
    const frame = tooltipFrame.current
    const calendar = frame?.closest('#calendar-container')?.getBoundingClientRect()
    if (!frame || !calendar) return
    // The room ends at the calendar's or the window's right edge, whichever comes first: a
    // calendar that reaches to 1400 in a window 1280 wide leaves room up to 1280.
    const room = { right: Math.min(calendar.right, window.innerWidth), bottom: calendar.bottom }
    setTooltip(tooltipPlace(pointer, frame.getBoundingClientRect(), room))
  }

  const showAtPointer = ({ clientX: x, clientY: y }: MouseEvent) => showTooltip({ x, y })
  // An own drawing has to spread these on its element, or the event can be neither pressed nor
  // clicked there.
  const getContainerProps = () => ({
    onMouseDown: () => onPress?.(event),
    onTouchStart: () => onPress?.(event),
    ...(opensOnClick
      ? { onClick: showAtPointer }
      : {
          onClick: select,
          onMouseOver: showAtPointer,
          onMouseMove: showAtPointer,
          onMouseLeave: hideTooltip,
        }),
  })

  // The block can take the focus only if a key has something to do there: open a tooltip, or
  // select. Otherwise this is a falsy value, which becomes `undefined` further down.
  const keyboardProps = (tooltipMessage || (onSelect && !opensOnClick)) && {
    role: 'button',
    tabIndex: 0,
    'aria-label': [
      tooltipMessage,
      `${timeText(event.startDate, timeFormat)} - ${timeText(event.endDate, timeFormat)}`,
    ]
      .join(' ')
      .trim(),
    // Not to the tooltip's own text, which takes the focus when it scrolls.
    onBlur: () => tooltipFrame.current?.matches(':hover') || hideTooltip(),
    onKeyDown(press: KeyboardEvent) {
      // Without an open tooltip, Escape passes on to whatever surrounds the calendar.
      if (press.key === 'Escape' && tooltip) {
        // A dialog around the calendar stays open.
        press.stopPropagation()
        hideTooltip()
      }
      if (!isClickKey(press)) return
      // Keeps the browser from its own answer to the key, such as scrolling.
      press.preventDefault()
      // A key has no pointer position, so the block's rectangle stands in: its `x` and `y` are the
      // top left corner.
      showTooltip(press.currentTarget.getBoundingClientRect())
      if (!opensOnClick) select()
    },
  }

  const renderProps: EventRenderProps = {
    ...event,
    ...props,
    isPastTimeTillNowVisible: Boolean(props.currentTimePointDimensions),
    renderTimeLabel: (date) => markerLabel(date, timeFormat),
    getContainerProps,
  }

  return (
    <>
      {event.onRender ? (
        event.onRender(renderProps)
      ) : (
        <DefaultBlock
          {...renderProps}
          blockProps={keyboardProps || undefined}
          isResizable={Boolean(onPress)}
          isClickable={Boolean(onPress || onSelect || opensOnClick)}
          onPartClick={select}
        />
      )}
      {/* Beside the block, whose faintness the tooltip would otherwise share. */}
      {tooltipMessage && (
        <Lane
          elRef={tooltipFrame}
          {...laneOf(event)}
          top={event.styles?.root?.top}
          pointerEvents="none"
          style={blockStyle(style, event.styles?.root)}
        >
          {tooltip && !props.isEditing && (
            <CalendarTooltip event={event} place={tooltip} onClose={hideTooltip} />
          )}
        </Lane>
      )}
    </>
  )
})

interface DefaultBlockProps extends EventRenderProps {
  blockProps?: DivProps
  isResizable: boolean
  isClickable: boolean
  onPartClick: () => void
}

/**
 * While an event is running, two plain parts show its past and its remainder, and the block over
 * them turns transparent, keeping the markers and handlers. With `style` at top 40 and height 20,
 * and a past of height 5 from 40, the remainder starts at 45 and is 15 high.
 */
function DefaultBlock(props: DefaultBlockProps) {
  const { event, style, currentTimePointDimensions: past, renderTimeLabel } = props
  const { startDate, endDate, disabled, styles } = event
  const { palette } = useTheme()
  const testId = `${startDate}-${endDate}`
  // The first match wins: a disabled event stays at 0.3 even during a drag. An event being edited
  // is made invisible rather than removed, so its element stays in place under the preview.
  const opacity = disabled ? 0.3 : props.isEditing ? 0 : props.isSelecting ? 0.5 : 1
  const markerProps = {
    cursor: props.isResizable && !disabled ? 'row-resize' : 'default',
    ...styles?.label,
  }

  // Shares the block's opacity and lane, so that a split event fades and lines up as one.
  const part = (place: VerticalPlace, bg: string) => (
    <Lane
      data-todayevent
      {...laneOf(event)}
      {...{ bg, opacity }}
      style={blockStyle(place)}
      onClick={props.onPartClick}
    />
  )

  return (
    <>
      {past && part(past, palette.action.disabled)}
      {past &&
        part(
          {
            top: past.top + past.height,
            height: style.top + style.height - past.top - past.height,
          },
          palette.primary.main,
        )}
      <Lane
        id="event"
        className="event"
        testId={testId}
        bg={palette.primary.main}
        opacity={opacity}
        cursor={props.isClickable && !disabled ? 'pointer' : 'default'}
        {...styles?.root}
        {...props.getContainerProps()}
        {...props.blockProps}
        style={{ ...blockStyle(style, styles?.root), background: past && 'transparent' }}
      >
        {!event.hideEventMarkers && (
          <>
            <Marker
              className="isStart"
              testId={`startTime-${testId}`}
              bottom="100%"
              visibility={props.isTimeStartLabelHidden && 'hidden'}
              {...markerProps}
            >
              {renderTimeLabel(startDate)}
            </Marker>
            <Marker
              className="isEnd"
              testId={`endTime-${testId}`}
              top="100%"
              visibility={props.isTimeEndLabelHidden && 'hidden'}
              {...markerProps}
            >
              {renderTimeLabel(endDate)}
            </Marker>
          </>
        )}
      </Lane>
    </>
  )
}

/**
 * Used for the block, its two parts and the tooltip's frame, so that they share one lane when an
 * event sets its own width or offset.
 */
function laneOf({ styles }: CalendarEventRecord) {
  return { width: styles?.root?.width, left: styles?.root?.left }
}

/**
 * In forced colours an event with markers gets an outline and a fill. One whose markers are hidden
 * has no children, so `:empty` matches and it gets the outline alone.
 */
const Lane = styled(Div).attrs(() => ({ position: 'absolute', left: '-1px', width: 42 }))`
  &:focus-visible {
    ${focusRing(0)}
  }
  /* Whose fill a contrast theme drops. */
  @media (forced-colors: active) {
    &.event {
      outline: 1px solid;
    }
    &.event:not(:empty) {
      background: Highlight;
    }
  }
`

/**
 * Hangs outside the block: `bottom: 100%` puts the start above its upper edge, `top: 100%` the end
 * below its lower one.
 */
const Marker = styled(Div).attrs(({ theme }) => ({
  position: 'absolute',
  right: 0,
  minWidth: '100%',
  fontSize: theme.typography.fontSizeSmall,
  lineHeight: 1.25,
  textAlign: 'right',
}))``
