/*
 * Lays out a bar of commands as a near group, a spacer that takes up the free width, and a far
 * group at the other end. Both groups go through the same drawing step, where an item either draws
 * itself or becomes a tertiary button. A button whose label is hidden is wrapped in a tooltip that
 * carries the label instead. The near group may shrink and the far one may not, so missing width
 * is taken from the near labels.
 */
import { Fragment, type MouseEventHandler, type ReactNode } from 'react'
import { Tooltip, type TooltipProps } from '../feedback/Tooltip'
import type { IconProps } from '../icons/Icon'
import { innerButtonRings } from '../keyboard/focusRing'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles, StyleProps } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'
import { Button } from './Button'

export interface CommandItem {
  /**
   * The index stands in when this is missing or empty. Where items come and go, a key of its own
   * lets a button keep its focus while its neighbours change.
   */
  key?: string
  text?: string
  /** The label when `text` is empty. */
  name?: string
  iconProps?: IconProps
  /** The label becomes a tooltip. */
  iconOnly?: boolean
  tooltipProps?: TooltipProps
  onClick?: MouseEventHandler<HTMLButtonElement>
  onFocus?: () => void
  disabled?: boolean
  /** As that of `Button`. */
  keepsFocus?: boolean
  testId?: string
  styles?: PartStyles
  /** Draws the item instead of the bar. */
  onRender?: (item: CommandItem) => ReactNode
}

export interface CommandBarProps {
  items?: CommandItem[]
  /**
   * Null, undefined and an empty list all leave the far group out, while the near group is drawn
   * even when empty.
   */
  farItems?: CommandItem[] | null
  /** `item` replaces the styles of every item. */
  styles?: PartStyles<'root' | 'leftSide' | 'rightSide' | 'item'>
  testId?: string
}

export function CommandBar({ items = [], farItems, styles, testId }: CommandBarProps) {
  const { shape, zIndex } = useTheme()
  return (
    <CommandBarContainer
      testId={testId}
      height={shape.headerBottomHeight}
      minHeight={shape.headerBottomHeight}
      zIndex={zIndex.commandBar}
      {...styles?.root}
    >
      <Group {...styles?.leftSide}>{drawItems(items, styles?.item)}</Group>
      <Div flexGrow={1} />
      {farItems && farItems.length > 0 && (
        <Group flexShrink={0} {...styles?.rightSide}>
          {drawItems(farItems, styles?.item)}
        </Group>
      )}
    </CommandBarContainer>
  )
}

export const CommandBarContainer = styled(Div).attrs(({ theme }) => ({
  position: 'relative',
  display: 'flex',
  alignItems: 'stretch',
  padding: 0,
  bg: theme.palette.common.white,
  height: [theme.shape.headerBottomHeight, theme.shape.headerTopHeight],
  boxShadow: 1,
}))`
  ${innerButtonRings}
`

/**
 * Shared styles replace an item's own as a whole, without merging: next to a shared width of 90,
 * an item's width of 50 and height of 20 are both dropped.
 */
function drawItems(items: CommandItem[], sharedStyles?: StyleProps) {
  return items.map((item, index) => (
    <Fragment key={item.key || index}>
      {item.onRender ? (
        item.onRender(item)
      ) : (
        <CommandBarItem item={item} rootStyles={sharedStyles ?? item.styles?.root} />
      )}
    </Fragment>
  ))
}

function CommandBarItem({ item, rootStyles }: { item: CommandItem; rootStyles?: StyleProps }) {
  const { iconProps, iconOnly, tooltipProps, onClick, disabled, testId = 'commandBarItem' } = item
  const label = item.text || item.name
  const theme = useTheme()
  // Disabled and with a tooltip, the button gives up pointer events, so that the pointer meets the
  // tooltip's element around it.
  const button = (
    <Button
      variant="tertiary"
      keepsFocus={item.keepsFocus}
      onFocus={item.onFocus}
      height="100%"
      padding={`0 ${spacingPx(theme).sm}`}
      borderRadius={0}
      pointerEvents={iconOnly && Boolean(label) && disabled && 'none'}
      styles={{ root: rootStyles, text: LABEL_STYLES }}
      {...{ iconProps, iconOnly, onClick, disabled, testId }}
    >
      {label}
    </Button>
  )
  if (!iconOnly || !label) return button

  // The button takes 100% of its parent's height, so the tooltip's element has to fill the bar.
  // Merged last, it survives an owner's other tooltip styles.
  const div = { height: '100%', display: 'flex', ...tooltipProps?.styles?.div }
  return (
    <Tooltip message={label} {...tooltipProps} styles={{ ...tooltipProps?.styles, div }}>
      {button}
    </Tooltip>
  )
}

/** On a narrow bar the labels are cut short, so that the far items stay within reach. */
const LABEL_STYLES = { display: 'block', overflow: 'hidden', textOverflow: 'ellipsis' }

/**
 * A flex item is by default no narrower than its content. The minimum of 0 lifts that, without
 * which the labels would not be cut.
 */
const Group = styled(Div).attrs(() => ({
  position: 'relative',
  display: 'flex',
  flexWrap: 'nowrap',
  alignItems: 'stretch',
  minWidth: 0,
}))``
