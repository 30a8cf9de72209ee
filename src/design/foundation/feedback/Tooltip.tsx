/*
 * Shows a bubble with an arrow beside its children on hover, focus or touch. Tooltip keeps the
 * open state and mounts Bubble only while it is open; one table of sides then positions both the
 * bubble and its arrow. Leaving the trigger, losing focus or clicking outside closes it.
 */
import { type ReactNode, useState } from 'react'
import { ClickOutside } from '../layout/ClickOutside'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles, StyleProps, StyleValue } from '../styling/styleProps'
import { bodyText } from '../theme/bodyText'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

export type TooltipPlacement = 'top' | 'bottom' | 'left' | 'right'

export interface TooltipProps {
  /**
   * A function is called only while the bubble is shown, and again on each of its renders, so a
   * costly message can be put off.
   */
  message?: ReactNode | (() => ReactNode)
  placement?: TooltipPlacement
  children?: ReactNode
  /** A length, added to the distance between the trigger and the bubble. */
  additionalGap?: string
  /** Fixes the bubble open or closed. Read once, at the start. */
  isVisible?: boolean
  /**
   * Stops the bubble from opening and also hides one that is already open, but doesn't override
   * isVisible.
   */
  disableToolTip?: boolean
  /**
   * Drops the touch handler only; hover and focus still open the bubble.
   */
  isDisabledOnMobile?: boolean
  warning?: boolean
  warningWidth?: StyleValue
  styles?: PartStyles<'root' | 'bubble' | 'div'>
  testId?: string
}

/**
 * Pixels. The bubble's padding and the arrow's border both use it, so the arrow exactly fills the
 * space kept for it.
 */
const ARROW_DEPTH = 9

/** By placement: the bubble's side that faces the trigger, and the side it is centred from. */
const SIDES = {
  top: { facing: 'bottom', centred: 'left', shift: 'translateX(-50%)' },
  bottom: { facing: 'top', centred: 'left', shift: 'translateX(-50%)' },
  left: { facing: 'right', centred: 'top', shift: 'translateY(-50%)' },
  right: { facing: 'left', centred: 'top', shift: 'translateY(-50%)' },
}

export function Tooltip(props: TooltipProps) {
  const { children, isVisible, disableToolTip, isDisabledOnMobile, styles, testId } = props
  // Undefined leaves the choice to the triggers, whereas false keeps the bubble closed for good.
  // That is why the fallback below uses ?? and not ||.
  const [fixedVisibility] = useState(isVisible)
  const [isTriggered, setTriggered] = useState(false)
  const showTooltip = () => setTriggered(!disableToolTip)
  const hideTooltip = () => setTriggered(false)

  // The bubble is a sibling of the trigger's box, not its child, so moving the pointer onto the
  // bubble counts as leaving the trigger.
  return (
    <ClickOutside
      testId={testId && `tooltip-ClickOutside-${testId}`}
      position="relative"
      display="inline-block"
      styles={styles}
      enableOnMouseLeave
      onClickOutside={hideTooltip}
    >
      {(fixedVisibility ?? (isTriggered && !disableToolTip)) && <Bubble {...props} />}
      <Div
        testId={testId && `tooltip-div-${testId}`}
        onFocus={showTooltip}
        onBlur={hideTooltip}
        onMouseOver={showTooltip}
        onMouseLeave={hideTooltip}
        onTouchStart={isDisabledOnMobile ? undefined : showTooltip}
        {...styles?.div}
      >
        {children}
      </Div>
    </ClickOutside>
  )
}

function Bubble(props: TooltipProps) {
  const { message, placement = 'top', additionalGap, warning, warningWidth, styles, testId } = props
  const theme = useTheme()
  // The bubble's own box includes the gap around the arrow, which has to stay clear.
  const { bg = theme.palette.primary.main, color, ...bubbleStyles } = styles?.bubble ?? {}
  // The background goes to the message box and the arrow, so they match; the caller's remaining
  // bubble styles go to the outer box.
  return (
    <BubbleBox
      role="tooltip"
      testId={testId && `tooltip-bubble-${testId}`}
      $placement={placement}
      $arrowColor={String(bg)}
      {...placeBubble(placement, additionalGap)}
      {...bubbleStyles}
    >
      <MessageBox
        testId={testId && `tooltip-message-${testId}`}
        bg={bg}
        color={color}
        {...(warning && { width: warningWidth, ml: '50px' })}
      >
        {typeof message === 'function' ? message() : message}
      </MessageBox>
    </BubbleBox>
  )
}

/**
 * For top with a gap of 4px this gives bottom: calc(100% + 4px), pb: 9px, left: 50% and
 * translateX(-50%): the bubble ends 4px above the trigger and is centred on it. The first letter
 * of the facing side picks the padding. An unknown placement gets no position.
 */
function placeBubble(placement: TooltipPlacement, gap?: string): StyleProps {
  if (!(placement in SIDES)) return {}
  const { facing, centred, shift } = SIDES[placement]
  return {
    [facing]: gap ? `calc(100% + ${gap})` : '100%',
    [`p${facing[0]}`]: `${ARROW_DEPTH}px`,
    [centred]: '50%',
    transform: shift,
  }
}

/**
 * Builds the arrow from the borders of an empty box. For top, it sits at the bubble's bottom edge,
 * has no bottom border, and colours only its top border, which leaves a triangle pointing down at
 * the trigger.
 */
function arrowRules({ $placement, $arrowColor }: Arrow) {
  if (!($placement in SIDES)) return ''
  const { facing, centred, shift } = SIDES[$placement]
  return `&::after {
    content: '';
    position: absolute;
    ${facing}: 0;
    ${centred}: 50%;
    transform: ${shift};
    border: ${ARROW_DEPTH}px solid transparent;
    border-${facing}: none;
    border-${$placement}-color: ${$arrowColor};
  }`
}

interface Arrow {
  $placement: TooltipPlacement
  $arrowColor: string
}

/**
 * The width follows the text between 120 and 210 pixels and wraps beyond that. Without
 * max-content, the narrow trigger would limit it.
 */
const BubbleBox = styled(Div).attrs<Arrow>(({ theme }) => ({
  ...bodyText(theme),
  position: 'absolute',
  zIndex: 10,
  width: 'max-content',
  minWidth: 120,
  maxWidth: 210,
  boxSizing: 'border-box',
  whiteSpace: 'normal',
}))`
  ${arrowRules}
`

const MessageBox = styled(Div).attrs(({ theme }) => ({
  color: theme.palette.common.white,
  borderRadius: 2,
  p: spacingPx(theme).sm,
  fontSize: theme.typography.fontSizeSmall,
  fontWeight: 'normal',
  lineHeight: 1.25,
  textAlign: 'center',
  wordBreak: 'normal',
  wordWrap: 'break-word',
}))``
