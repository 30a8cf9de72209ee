import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react'
import { Div, type DivProps } from '../styling/primitives'
import type { PartStyles } from '../styling/styleProps'

export interface ClickOutsideProps extends DivProps {
  onClickOutside: (event: Event) => void
  /** The pointer leaving an element outside the box counts too. Read once, at the start. */
  enableOnMouseLeave?: boolean
  styles?: PartStyles
}

/** A box that reports clicks and touches outside itself, before any element sees them. */
export function ClickOutside({
  onClickOutside,
  enableOnMouseLeave = false,
  styles,
  elRef,
  ...props
}: ClickOutsideProps) {
  const box = useRef<HTMLDivElement>(null)
  useImperativeHandle(elRef, () => box.current as HTMLDivElement, [])
  const [eventTypes] = useState([
    'touchend',
    'click',
    ...(enableOnMouseLeave ? ['mouseleave'] : []),
  ])
  const isTouchDriven = useRef(false)

  const handle = useEffectEvent((event: Event) => {
    if (event.type === 'touchend') isTouchDriven.current = true
    // A tap is followed by a click, which would report it a second time.
    if (event.type === 'click' && isTouchDriven.current) return
    if (box.current && !box.current.contains(event.target as Node)) onClickOutside(event)
  })

  useEffect(() => {
    const listening = new AbortController()
    for (const type of eventTypes) {
      document.addEventListener(type, (event) => handle(event), {
        capture: true,
        signal: listening.signal,
      })
    }
    return () => listening.abort()
  }, [eventTypes])

  return <Div {...props} {...styles?.root} elRef={box} />
}
