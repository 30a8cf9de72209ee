/*
 * Draws upright vessels from one shared outline: separators, receivers and water tanks. A receiver
 * is a separator with flash gas over liquid, plus a level mark.
 */
import { useId } from 'react'
import { type Point, place } from './drawing'
import type { Medium } from './media'
import { useInks } from './useInks'

interface VesselProps {
  at: Point
  width: number
  height: number
}

/** An upright cylinder with dished ends. */
function outline({ width, height }: VesselProps) {
  // The domes count towards the height. For 76 by 112, x is 38, dome 19 and y 37, and 37 + 19
  // gives half the height.
  const [x, dome] = [width / 2, width / 4]
  const y = height / 2 - dome
  // Only a fragment: it has to follow a point on the right-hand wall. The shell and the liquid in
  // Separator both end with it.
  const bottom = `V${y}A${x} ${dome} 0 0 1 ${-x} ${y}Z`
  return {
    bottom,
    shell: `M${-x} ${-y}A${x} ${dome} 0 0 1 ${x} ${-y}${bottom}`,
    seams: `M${-x} ${-y}H${x}M${-x} ${y}H${x}`,
  }
}

/** A symbol, not a reading. */
const LEVEL = 6

/** Gas above, and below it what has settled out of the gas. */
export function Separator(props: VesselProps & { holds: readonly [Medium, Medium] }) {
  const { colorOf, tintOf } = useInks()
  const { bottom, shell, seams } = outline(props)
  const [gas, settled] = props.holds
  const surface = `M${-props.width / 2} ${LEVEL}h${props.width}`
  // The gas fills the whole shell, then the liquid is painted over its lower part. The outline
  // comes last, so that neither fill hides it.
  return (
    <g transform={place(props)}>
      <path d={shell} fill={tintOf(gas, 0.85)} stroke="none" />
      <path d={surface + bottom} fill={tintOf(settled, 0.55)} stroke="none" />
      <path d={surface} stroke={colorOf(settled)} />
      <path d={seams} strokeWidth={0.75} />
      <path d={shell} fill="none" />
    </g>
  )
}

export function Receiver(props: VesselProps) {
  const { colorOf } = useInks()
  return (
    <>
      <Separator {...props} holds={['flashGas', 'liquid']} />
      <g transform={`${place(props)} translate(0 ${LEVEL})`} strokeWidth={1.5}>
        <path d="M0-1-6-11H6Z" />
        <path d="M-9 6H9M-4 11H4" stroke={colorOf('liquid')} />
      </g>
    </>
  )
}

/** Always full, with the warm water lying on the cold. */
export function WaterTank(props: VesselProps) {
  const { tintOf } = useInks()
  const { shell, seams } = outline(props)
  // Gradient ids count for the whole page, so each tank needs its own.
  const layers = useId()
  return (
    <g transform={place(props)}>
      <linearGradient id={layers} x2={0} y2={1}>
        <stop offset={0.2} stopColor={tintOf('warmWater')} />
        <stop offset={0.8} stopColor={tintOf('coldWater', 0.55)} />
      </linearGradient>
      <path d={shell} fill={`url(#${layers})`} />
      <path d={seams} strokeWidth={0.75} />
    </g>
  )
}
