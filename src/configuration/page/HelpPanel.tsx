/*
 * Draws a help button that toggles a small dialog holding a title and the given children.
 * `usePopup` keeps the open state and computes the position: the wrapper registers itself as the
 * anchor, the panel registers its own element and takes the position as inline style. Button and
 * panel both sit inside `ClickOutside`, so clicking or selecting help text leaves the panel open,
 * while a click elsewhere on the page closes it. The children are mounted only while the panel is
 * open.
 */
import { type PropsWithChildren, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { usePopup } from '@/design/components/dropdown/usePopup'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { ClickOutside } from '@/design/foundation/layout/ClickOutside'
import { Div, H2 } from '@/design/foundation/styling/primitives'
import { keyframes, styled } from '@/design/foundation/styling/styled'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'

/** A help button, and the text that it opens beside itself. The page stays usable meanwhile. */
export function HelpPanel({ title, children }: PropsWithChildren<{ title: string }>) {
  const { t } = useTranslation()
  const theme = useTheme()
  // Ties the dialog to its visible heading for screen readers; a generated id cannot collide when
  // two panels are on one page.
  const titleId = useId()
  const popup = usePopup({ placement: 'bottom-end', overlap: 4 })
  const { xs, md } = spacingPx(theme)

  return (
    <ClickOutside
      testId="floating-modal-clickOutside"
      position="relative"
      flex="none"
      mr={xs}
      elRef={popup.setAnchor}
      onClickOutside={popup.close}
    >
      <Button
        testId="HelpPanelButton"
        variant="tertiary"
        aria-label={t('t4201')}
        aria-haspopup="dialog"
        aria-expanded={popup.isOpen}
        iconProps={{ glyph: ICON.HELP_CIRCLE, size: 32 }}
        height="100%"
        px={xs}
        onClick={popup.toggle}
      />
      {popup.isOpen && (
        <Panel
          testId="floatingButton-modal"
          role="dialog"
          aria-labelledby={titleId}
          elRef={popup.setPopup}
          style={popup.position}
        >
          <Header testId="floatingButton-modal-header">
            <Icon glyph={ICON.HELP_CIRCLE} size={32} />
            <Title id={titleId}>{title}</Title>
          </Header>
          <Text tabIndex={0} p={md} overflow="auto">
            {children}
          </Text>
        </Panel>
      )}
    </ClickOutside>
  )
}

/**
 * Without a `to` step the browser animates towards the element's own style, so the panel ends
 * fully opaque and unshifted.
 */
const appear = keyframes`
  from { opacity: 0; transform: translateY(-8px); }
`

/**
 * The smaller value wins: a window 320px wide gives a panel of 304px, and one 500px high gives at
 * most 320px. The hidden overflow keeps children inside the rounded corners, so scrolling has to
 * happen in `Text`.
 */
const Panel = styled(Div).attrs(({ theme }) => ({
  ...bodyText(theme),
  display: 'flex',
  flexDirection: 'column',
  boxSizing: 'border-box',
  zIndex: 10,
  width: 'min(350px, 100vw - 16px)',
  // What the bars of the page leave of a low window.
  maxHeight: 'min(400px, 100dvh - 180px)',
  color: theme.palette.text.primary,
  bg: theme.palette.common.white,
  border: `1px solid ${theme.palette.divider}`,
  borderRadius: '4px',
  boxShadow: 3,
  overflow: 'hidden',
}))`
  animation: ${appear} 200ms ease-out;
`

/**
 * `flex: none` keeps the header at full height when the panel reaches its maximum; the text below
 * shrinks and scrolls instead.
 */
const Header = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  flex: 'none',
  py: spacingPx(theme).xs,
  px: spacingPx(theme).sm,
  borderBottom: `1px solid ${theme.palette.divider}`,
}))``

/**
 * The ellipsis needs both the hidden overflow and `nowrap`. The hidden overflow also lets this
 * flex item become narrower than its text.
 */
const Title = styled(H2)`
  margin: 0 0 0 ${({ theme }) => theme.spacing.xs}px;
  overflow: hidden;
  font-size: 1.175rem;
  font-weight: 500;
  letter-spacing: 0.15em;
  text-overflow: ellipsis;
  text-transform: uppercase;
  white-space: nowrap;
`

/**
 * Focusable, so that the keyboard can scroll it. A ring drawn outside its edge would be cut off by
 * the hidden overflow of `Panel`.
 */
const Text = styled(Div)`
  ${innerFocusRing}
`
