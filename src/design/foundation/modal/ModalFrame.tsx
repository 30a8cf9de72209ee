import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import ReactModal from 'react-modal'
import { useIsExtraSmall } from '../layout/useScreenSize'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { bodyText } from '../theme/bodyText'
import { rememberFocusPlace } from './focusPlace'
import { useDoubleClickShield } from './useDoubleClickShield'

export interface ModalFrameProps
  extends Pick<
    ReactModal.Props,
    | 'children'
    | 'style'
    | 'contentLabel'
    | 'shouldCloseOnOverlayClick'
    | 'parentSelector'
    | 'testId'
  > {
  isOpen: boolean
  /** Asks the owner to close: on a click on the overlay or the close button, and on Escape. */
  onClose?: () => void
  onAfterOpen?: () => void
  /** Milliseconds of the fade, in and out. */
  animationTiming?: number
  fullPageSize?: boolean
  /** On a phone the box fills the window, whatever `style` says. */
  fillsPhone?: boolean
  appElement?: HTMLElement
  titleId?: string
}

const FRAME_CLASS = 'modal-frame'
const OPEN_BOXES = `.${FRAME_CLASS}__content:not(.ReactModal__Content--before-close)`

/**
 * All dialogs share one z-level, so their order in the page decides which lies on top. A dialog
 * therefore enters the page anew each time it opens, not when its owner is first drawn.
 */
export function ModalFrame(props: ModalFrameProps) {
  const [{ wasOpen, openings }, setHistory] = useState({ wasOpen: false, openings: 0 })
  if (props.isOpen !== wasOpen) {
    setHistory({ wasOpen: props.isOpen, openings: openings + Number(props.isOpen) })
  }
  return openings > 0 && <Dialog key={openings} {...props} />
}

function Dialog({
  isOpen,
  onClose,
  animationTiming = 0,
  fullPageSize = false,
  fillsPhone = false,
  titleId,
  children,
  style,
  contentLabel,
  shouldCloseOnOverlayClick,
  parentSelector,
  onAfterOpen,
  appElement,
  testId,
}: ModalFrameProps) {
  // Mounted open, the kit would register the dialog twice in React's strict mode.
  const [isMounted, setMounted] = useState(false)
  useLayoutEffect(() => setMounted(true), [])
  const box = useEscapeWithoutFocus(onClose)
  useDoubleClickShield(isOpen)
  const [returnFocus] = useState(rememberFocusPlace)
  const isPhone = useIsExtraSmall()
  const fillsWindow = fullPageSize || (fillsPhone && isPhone)

  return (
    <ReactModal
      {...{ style, shouldCloseOnOverlayClick, parentSelector, onAfterOpen, appElement, testId }}
      isOpen={isOpen && isMounted}
      onRequestClose={() => onClose?.()}
      onAfterClose={returnFocus}
      closeTimeoutMS={animationTiming}
      ariaHideApp={false}
      contentLabel={contentLabel}
      aria={{ labelledby: contentLabel ? undefined : titleId }}
      portalClassName={FRAME_CLASS}
      className={`${FRAME_CLASS}__content`}
      overlayClassName={`${FRAME_CLASS}__overlay`}
      contentRef={(element) => {
        box.current = element
      }}
      overlayElement={(props, content) => <Overlay {...props}>{content}</Overlay>}
      contentElement={(props, content) => (
        <Box {...props} {...(fillsWindow && FULL_PAGE)} $fade={animationTiming}>
          {content}
        </Box>
      )}
    >
      {children}
    </ReactModal>
  )
}

/**
 * The kit hears Escape only while the focus is in the box, and the focus falls to the page when
 * the control that held it is removed.
 */
function useEscapeWithoutFocus(onClose?: () => void) {
  const box = useRef<Element>(null)
  const handle = useEffectEvent(({ key, target }: KeyboardEvent) => {
    if (key !== 'Escape' || target !== document.body) return
    if (isInTopDialog(box.current)) onClose?.()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => handle(event)
    document.addEventListener('keydown', listener)
    return () => document.removeEventListener('keydown', listener)
  }, [])
  return box
}

export function isInTopDialog(element: Element | null) {
  return Array.from(document.querySelectorAll(OPEN_BOXES)).at(-1)?.contains(element)
}

const FULL_PAGE = { size: '100%', minWidth: '100%', minHeight: '100%', borderRadius: 0 }

const Overlay = styled(Div)`
  position: fixed;
  inset: 0;
  z-index: ${({ theme }) => theme.zIndex.modal};
  display: flex;
  align-items: center;
  justify-content: center;
  background-color: rgba(0, 0, 0, 0.65);
  /* While it fades out. */
  &.ReactModal__Overlay--before-close {
    pointer-events: none;
  }
`

const Box = styled(Div).attrs<{ $fade: number }>(({ theme }) => ({
  ...bodyText(theme),
  display: 'flex',
  flexDirection: 'column',
  minWidth: 0,
  maxWidth: 500,
  maxHeight: '100%',
  outline: 'none',
  color: theme.palette.text.primary,
  bg: theme.palette.common.white,
  borderRadius: theme.shape.borderRadius,
  boxShadow: [
    '0 11px 15px -7px rgba(0, 0, 0, 0.2)',
    '0 24px 38px 3px rgba(0, 0, 0, 0.14)',
    '0 9px 46px 8px rgba(0, 0, 0, 0.12)',
  ].join(),
}))`
  opacity: 0;
  transition: opacity ${({ $fade }) => $fade}ms;
  &.ReactModal__Content--after-open:not(.ReactModal__Content--before-close) {
    opacity: 1;
  }
`
