/*
 * Draws one collapsible section: a header that acts as a button, with the content below it. It
 * holds no open state. `Accordion` clones it with `isOpen` and `onToggle`; a click or key reports
 * the section's name, and the new `isOpen` comes back as a prop. An effect then calls `onOpen` or
 * `onClose`.
 */
import { type AriaAttributes, type KeyboardEvent, type ReactNode, useEffect } from 'react'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { type FocusMove, focusAmong } from '../../foundation/keyboard/focusAmong'
import { innerFocusRing } from '../../foundation/keyboard/focusRing'
import { isClickKey } from '../../foundation/keyboard/keyboardClick'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { Heading5 } from '../../foundation/text/Headings'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { createTransition } from '../../foundation/theme/transitions'

/**
 * The parts under `header` reach only the built-in header row; `sectionHeader` styles the
 * clickable box around any header.
 */
export type AccordionSectionStyles = PartStyles<'root' | 'sectionHeader' | 'sectionContent'> & {
  header?: PartStyles<'root' | 'farItem'> & {
    expander?: PartStyles<'wrapper' | 'icon'>
    title?: PartStyles<'wrapper' | 'text'>
  }
}

export interface AccordionSectionProps<ItemProps = unknown> {
  /** Both the key and the title. */
  name: string
  /**
   * Not read here: `Accordion` takes it when it first meets the name, and ignores later changes.
   */
  defaultOpen?: boolean
  /**
   * `Accordion` overwrites this and `onToggle`, so values set by hand on its direct children are
   * lost.
   */
  isOpen?: boolean
  onToggle?: (name: string) => void
  /** One of the two is called on the first display too, and whenever it is replaced. */
  onOpen?: (itemProps?: ItemProps) => void
  onClose?: (itemProps?: ItemProps) => void
  /**
   * Compared by identity: an object built anew in each render calls `onOpen` or `onClose` after
   * each render.
   */
  itemProps?: ItemProps
  /**
   * Takes the place of the whole built-in row, so `renderHeaderFarItem` is not called then.
   */
  renderHeader?: (isOpen: boolean) => ReactNode
  renderHeaderFarItem?: () => ReactNode
  headerAria?: AriaAttributes
  /**
   * Closed content is then hidden and not unmounted, so its state lives on.
   */
  keepSectionContentInDOM?: boolean
  styles?: AccordionSectionStyles
  children?: ReactNode
}

const FOCUS_MOVES: Record<string, FocusMove> = {
  Home: 'first',
  End: 'last',
  ArrowLeft: 'previous',
  ArrowUp: 'previous',
  ArrowRight: 'next',
  ArrowDown: 'next',
}

export function AccordionSection<ItemProps>(props: AccordionSectionProps<ItemProps>) {
  const { name, isOpen = false, onToggle, onOpen, onClose, itemProps, renderHeader, styles } = props
  const theme = useTheme()

  useEffect(() => {
    if (isOpen) onOpen?.(itemProps)
    else onClose?.(itemProps)
  }, [isOpen, onOpen, onClose, itemProps])

  function handleKeyDown(event: KeyboardEvent) {
    // A control inside the header keeps its keys.
    if (event.target !== event.currentTarget) return
    const move = FOCUS_MOVES[event.key]
    // Other keys leave before `preventDefault`, so Tab still moves the focus as usual.
    if (!move && !isClickKey(event)) return
    // Keeps the space, arrow, Home and End keys from scrolling the page.
    event.preventDefault()
    // Both names are `data-component` values, of the accordion's root and of this header; change
    // them together.
    if (move) focusAmong(event.currentTarget, 'Accordion', 'AccordionSectionHeader', move)
    else onToggle?.(name)
  }

  return (
    <Section {...styles?.root}>
      <Header
        data-component="AccordionSectionHeader"
        role="button"
        tabIndex={0}
        aria-expanded={isOpen}
        {...props.headerAria}
        bg={isOpen && theme.palette.action.hover}
        onClick={() => onToggle?.(name)}
        onKeyDown={handleKeyDown}
        {...styles?.sectionHeader}
      >
        {renderHeader ? renderHeader(isOpen) : <HeaderRow {...props} />}
      </Header>
      {(isOpen || props.keepSectionContentInDOM) && (
        <Div
          p={spacingPx(theme).md}
          {...styles?.sectionContent}
          {...(!isOpen && { display: 'none' })}
        >
          {props.children}
        </Div>
      )}
    </Section>
  )
}

/**
 * The header used without `renderHeader`. A missing `isOpen` looks closed: chevron at -90, text in
 * the secondary colour.
 */
function HeaderRow<ItemProps>(props: AccordionSectionProps<ItemProps>) {
  const { isOpen, renderHeaderFarItem } = props
  const styles = props.styles?.header
  const theme = useTheme()
  const { sm } = spacingPx(theme)
  const color = theme.palette.text[isOpen ? 'primary' : 'secondary']
  return (
    <Div display="flex" alignItems="center" width="100%" {...styles?.root}>
      <Div display="flex" p={sm} color={color} {...styles?.expander?.wrapper}>
        <Icon
          glyph={ICON.CHEVRON_DOWN}
          rotate={isOpen ? 0 : -90}
          styles={{ root: styles?.expander?.icon }}
        />
      </Div>
      <Div flex={1} minWidth={0} p={sm} pl={0} {...styles?.title?.wrapper}>
        <Heading5 color={color} {...styles?.title?.text}>
          {props.name}
        </Heading5>
      </Div>
      {renderHeaderFarItem && (
        <Div
          display="flex"
          alignItems="center"
          flexShrink={0}
          maxWidth="calc(100% - 100px)"
          maxHeight="100%"
          pr={sm}
          overflow="hidden"
          {...styles?.farItem}
        >
          {renderHeaderFarItem()}
        </Div>
      )}
    </Div>
  )
}

/**
 * The line stands above each section but the first, so three sections show two lines.
 */
const Section = styled(Div).attrs(({ theme }) => ({
  bg: 'inherit',
  color: theme.palette.text.primary,
  borderTop: `1px solid ${theme.palette.divider}`,
}))`
  &:first-child {
    border-top: none;
  }
`

/**
 * `userSelect` keeps repeated clicks from selecting the title's text.
 */
const Header = styled(Div).attrs(({ theme }) => ({
  boxSizing: 'border-box',
  width: '100%',
  fontSize: theme.typography.fontSizeLarge,
  cursor: 'pointer',
  userSelect: 'none',
  transition: createTransition('background-color', { duration: 'shorter' }),
}))`
  &:hover,
  &:focus-visible {
    background-color: ${({ theme }) => theme.palette.action.hover};
  }
  /* An open header has that background anyway, and a caller's own may cover it. */
  ${innerFocusRing}
`
