/*
 * Slides content up from the bottom by moving a box as large as its container and varying how much
 * of it is pushed out below. A tab on the upper edge turns it over, and a click outside closes it.
 * At each opening the content is measured, so that short content opens the drawer less far than
 * the maximum.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { ClickOutside } from '../../foundation/layout/ClickOutside'
import { ButtonElement, Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { useTheme } from '../../foundation/theme/ThemeProvider'

export interface BottomDrawerProps {
  children?: ReactNode
  /** The most of the window's (or parent's) height that the open drawer takes. */
  maxOpenPercent?: number
  /** What the closed drawer still shows. */
  sneakPeakPercent?: number
  /** Slides up from the bottom of its positioned parent instead of the window. */
  shouldRenderInParent?: boolean
  testId?: string
}

export function BottomDrawer({
  children,
  maxOpenPercent = 50,
  sneakPeakPercent = 0,
  shouldRenderInParent = false,
  testId,
}: BottomDrawerProps) {
  const { t } = useTranslation()
  const { palette, zIndex } = useTheme()
  const [isOpen, setOpen] = useState(false)
  // Kept on closing, so the content holds its height while it slides away.
  const [openPercent, setOpenPercent] = useState(maxOpenPercent)
  const content = useRef<HTMLDivElement>(null)

  // A layout effect, so the measured height is set before the browser paints and the slide aims at
  // it from the start. Content that grows while the drawer is open waits for the next opening.
  useLayoutEffect(() => {
    // The content's parent is the box that slides; `offsetHeight` ignores its transform and gives
    // the full height.
    const drawerHeight = content.current?.parentElement?.offsetHeight
    const contentHeight = content.current?.scrollHeight
    // A drawer that is not laid out has height 0, which must not reach the division below.
    if (!isOpen || !drawerHeight) return
    // Percent of the drawer, rounded up with one to spare: 120px in 800px give 1 + 15 = 16.
    // Content without height asks for 100, which the maximum then cuts down.
    const needed = contentHeight ? Math.ceil(1 + (100 * contentHeight) / drawerHeight) : 100
    setOpenPercent(Math.min(needed, maxOpenPercent))
  }, [isOpen, maxOpenPercent])

  // The outer layer takes no clicks, so the page under it stays usable, and in a parent it clips
  // the part pushed out below. An opening of 16 percent is a shift of 84%. Closed content is
  // inert, so Tab passes it by even where it peeks out.
  return (
    <Div testId={testId} position="absolute" inset="0" overflow="clip" pointerEvents="none">
      <ClickOutside
        onClickOutside={() => setOpen(false)}
        position={shouldRenderInParent ? 'absolute' : 'fixed'}
        inset="0"
        zIndex={zIndex.commandBar}
        bg={palette.common.white}
        boxShadow={8}
        pointerEvents="auto"
        transition="transform 0.2s ease-out"
        style={{ transform: `translateY(${100 - (isOpen ? openPercent : sneakPeakPercent)}%)` }}
      >
        <ToggleTab
          id="drawer-toggle-button"
          testId="drawer-toggler"
          type="button"
          aria-label={t('t3000')}
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
        >
          <Icon glyph={ICON.DOTS_HORIZONTAL} size={32} />
        </ToggleTab>
        <Div
          ref={content}
          overflowY="auto"
          inert={!isOpen}
          style={{ maxHeight: `${openPercent}%` }}
        >
          {children}
        </Div>
      </ClickOutside>
    </Div>
  )
}

/**
 * Stands above the drawer through `bottom: 100%`, so it stays in reach when nothing peeks out. The
 * 48px in `left` are half its width and have to change with it.
 */
const ToggleTab = styled(ButtonElement).attrs(({ theme: { palette } }) => ({
  position: 'absolute',
  bottom: '100%',
  left: 'calc(50% - 48px)',
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  width: 96,
  height: 36,
  p: 0,
  border: `1px solid ${palette.divider}`,
  borderBottom: 'none',
  borderRadius: '8px 8px 0 0',
  bg: palette.common.white,
  color: palette.text.secondary,
  cursor: 'pointer',
}))`
  &:hover {
    color: ${({ theme }) => theme.palette.text.primary};
    background: ${({ theme }) => theme.palette.action.hover};
  }
`
