/*
 * Arranges a dialog's header, content and actions in a column inside `ModalFrame`, which does the
 * opening, closing and stacking. Header and frame share one title id made here: the frame labels
 * the dialog with it, and the header receives it through context. When space runs short the
 * content scrolls, so the parts above and below it stay in view.
 */
import { cloneElement, isValidElement, type ReactNode, useId } from 'react'
import { Button, type ButtonProps } from '../buttons/Button'
import { Col, Row } from '../layout/Grid'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'
import { ModalFrame, type ModalFrameProps } from './ModalFrame'
import { ModalHeader, type ModalHeaderProps, ModalTitleId } from './ModalHeader'

/**
 * `titleId` is left out because the modal makes its own.
 */
export interface ModalProps extends Omit<ModalFrameProps, 'titleId'> {
  /** Normally a `ModalHeader`; it is given the modal's `onClose`. */
  header?: ReactNode
  /**
   * Free content in a bar of its own; it may be combined with `actionButtons`.
   */
  actions?: ReactNode
  /** A row of buttons of equal width, under `actions`. */
  actionButtons?: ButtonProps[]
  /**
   * `actionsContainer` applies to both bars, that of `actions` and that of `actionButtons`.
   */
  styles?: PartStyles<'contentContainer' | 'actionsContainer'>
}

/** A dialog over a dimmed window. It never opens or closes itself: its owner holds `isOpen`. */
export function Modal({ header, children, actions, actionButtons, styles, ...frame }: ModalProps) {
  // Each action button gets `gridSize` divided by their number, so two get half the row each. An
  // empty array still draws the bar; leave the property out to have none.
  const theme = useTheme()
  // Unique to each modal, so that dialogs open together do not share a label.
  const titleId = useId()
  // A header that is an element has its `onClose` overwritten, even with undefined if the modal
  // has none. Plain text is drawn as it is.
  return (
    <ModalFrame {...frame} titleId={titleId}>
      <ModalTitleId value={titleId}>
        {isValidElement<ModalHeaderProps>(header)
          ? cloneElement(header, { onClose: frame.onClose })
          : header}
      </ModalTitleId>
      <Div
        padding={spacingPx(theme).md}
        flex="1 1 auto"
        overflow="auto"
        {...styles?.contentContainer}
      >
        {children}
      </Div>
      {actions && <Actions {...styles?.actionsContainer}>{actions}</Actions>}
      {actionButtons && (
        <Actions {...styles?.actionsContainer}>
          <Row spacingSize="xxs">
            {actionButtons.map((button, position) => (
              <Col key={position} spacingSize="xxs" xs={theme.grid.gridSize / actionButtons.length}>
                <Button block {...button} />
              </Col>
            ))}
          </Row>
        </Actions>
      )}
    </ModalFrame>
  )
}

// The same component as `ModalHeader`, so that callers need only import `Modal`.
Modal.Header = ModalHeader

const Actions = styled(Div).attrs(({ theme }) => ({
  padding: `${theme.spacing.xs}px ${theme.spacing.md}px`,
}))``
