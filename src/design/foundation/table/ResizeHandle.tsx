/*
 * Turns a drag or an arrow key on a small grip into a new column width. Both ways measure the
 * drawn cell, while the `width` property serves only the accessible value, and both end in
 * `resizeTo`. No width is stored here: the owner must apply what `onResize` reports.
 */
import { type KeyboardEvent, type PointerEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { innerFocusRing } from '../keyboard/focusRing'
import { Span } from '../styling/primitives'
import { styled } from '../styling/styled'

const MINIMUM_WIDTH = 40
const KEY_STEPS: Record<string, number> = { ArrowLeft: -10, ArrowRight: 10 }

interface ResizeHandleProps {
  width: number | string
  onResize: (width: number) => void
}

/** Stands in a header cell, and starts from that cell's drawn width, whatever its unit. */
export function ResizeHandle({ width, onResize }: ResizeHandleProps) {
  const { t } = useTranslation()
  // The cell's width minus the pointer's x at the press: 200 px grabbed at 190 stores 10, so
  // moving to 250 gives 260.
  const widthAtPointerZero = useRef(0)
  const resizeTo = (width: number) => onResize(Math.max(MINIMUM_WIDTH, Math.round(width)))

  function startDrag(event: PointerEvent<HTMLElement>) {
    // Capture keeps the moves coming once the pointer leaves the grip, and doubles as the sign of
    // a running drag. The browser releases it when the pointer is lifted.
    event.currentTarget.setPointerCapture(event.pointerId)
    widthAtPointerZero.current = cellWidth(event.currentTarget) - event.clientX
  }

  function drag(event: PointerEvent<HTMLElement>) {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return
    resizeTo(widthAtPointerZero.current + event.clientX)
  }

  function step(event: KeyboardEvent<HTMLElement>) {
    const change = KEY_STEPS[event.key]
    if (!change) return
    event.preventDefault()
    resizeTo(cellWidth(event.currentTarget) + change)
  }

  return (
    <Grip
      role="separator"
      aria-orientation="vertical"
      aria-label={t('t4005')}
      aria-valuenow={Number.parseFloat(String(width))}
      aria-valuetext={String(width)}
      tabIndex={0}
      onPointerDown={startDrag}
      onPointerMove={drag}
      onKeyDown={step}
      onClick={(event) => event.stopPropagation()}
    />
  )
}

/**
 * The grip must be a direct child of the cell, or a wrapper would be measured.
 */
function cellWidth(handle: HTMLElement) {
  return handle.parentElement?.offsetWidth ?? 0
}

const Grip = styled(Span)`
  position: absolute;
  right: 0;
  bottom: 0;
  width: 20px;
  height: 20px;
  cursor: se-resize;
  user-select: none;
  touch-action: none;
  ${innerFocusRing}

  &::after {
    content: '';
    position: absolute;
    right: 3px;
    bottom: 3px;
    width: 5px;
    height: 5px;
    border: solid ${({ theme }) => theme.palette.grey[80]};
    border-width: 0 1px 1px 0;
  }
`
