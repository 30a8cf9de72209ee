import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react'
import { Div, type DivProps } from '../styling/primitives'
import type { PartStyles } from '../styling/styleProps'
import { touchEchoes } from './touchEchoes'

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
  const [isTouchEcho] = useState(touchEchoes)

  const handle = useEffectEvent((event: Event) => {
    // The click that follows a tap would report it a second time.
    if (isTouchEcho(event) && event.type === 'click') return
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
