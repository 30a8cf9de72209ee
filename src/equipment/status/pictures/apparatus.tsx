/*
 * Draws the machines and heat exchangers that diagrams set among their pipes. Symbols are drawn
 * around the origin and moved by `place`, so a diagram's pipes have to end where the symbol
 * expects them. Only the enclosure takes a path in the diagram's own coordinates. Shapes without a
 * fill or stroke of their own inherit it from the surrounding drawing.
 */
import { type Placed, type Point, place, spread } from './drawing'
import type { Medium } from './media'
import { useInks } from './useInks'

/** It narrows towards its discharge. */
export function Compressor(placed: Placed) {
  const { metal } = useInks()
  return (
    <g transform={place(placed)}>
      <circle r={26} />
      <path d="M-14-21.9 24.4-9A26 26 0 0 1 24.4 9L-14 21.9A26 26 0 0 1-14-21.9Z" fill={metal} />
    </g>
  )
}

export function Pump(placed: Placed) {
  const { darkMetal } = useInks()
  return (
    <g transform={place(placed)}>
      <circle r={18} />
      <path d="M18 0-9 15.6V-15.6Z" fill={darkMetal} />
    </g>
  )
}

interface Exchanger {
  /** The centre of the coil, whose pipes join it at the left and the right. */
  at: Point
  /**
   * Sets the width too: 56 units for each fan, before scaling.
   */
  fans: number
  /** What flows in its left and its right half. */
  carries: readonly [Medium, Medium]
  /**
   * Enlarges the shapes but not their lines, whose widths are divided by it.
   */
  scale?: number
}

/**
 * The literals in AirCoil depend on this. One bend of the pipe advances 7 + 14 + 7 = 28, half a
 * bay, and eight steps of 7 between the fins make 56.
 */
const FAN_BAY = 56

/** A finned coil under its fans: a gas cooler, a condenser or an evaporator. */
export function AirCoil({ at, fans, carries: [left, right], scale = 1 }: Exchanger) {
  const { metal, darkMetal, line, colorOf } = useInks()
  // With three fans this is 84, so a coil at x 240 with a scale of 1.3 reaches from 130.8 to
  // 349.2. Each half of the pipe has one bend for each fan and so ends exactly at the centre or
  // the edge.
  const half = (fans * FAN_BAY) / 2
  const bends = 'l7-11 14 22 7-11'.repeat(fans)
  // The body is filled first, without a stroke, and its outline comes last, without a fill, so
  // that the edge lies over the pipe ends and the fins stay visible.
  return (
    <g transform={`${place({ at })} scale(${scale})`} strokeWidth={2 / scale}>
      {spread(fans, FAN_BAY).map((x) => (
        <g key={x} transform={`translate(${x} -30)`}>
          <path d="M-25 10-23-10H23L25 10Z" fill={metal} />
          <path d="M0 0V10M0 0C-23-13-23 13 0 0 23-13 23 13 0 0" strokeWidth={1.5 / scale} />
          <circle r={1.5} fill={line} />
        </g>
      ))}
      <rect x={-half} y={-20} width={2 * half} height={40} stroke="none" />
      <path
        d={spread(fans * 8 - 1, 7)
          .map((x) => `M${x}-20V20`)
          .join('')}
        stroke={darkMetal}
        strokeWidth={1 / scale}
      />
      <g fill="none" strokeWidth={3.5 / scale}>
        <path d={`M${-half} 0${bends}`} stroke={colorOf(left)} />
        <path d={`M0 0${bends}`} stroke={colorOf(right)} />
      </g>
      <rect x={-half} y={-20} width={2 * half} height={40} rx={2} fill="none" />
    </g>
  )
}

export function Evaporator({ at }: { at: Point }) {
  const { colorOf } = useInks()
  // The fans reach 40 above the centre. The star, with arms of 11 around a point 57 above it,
  // clears them by 6.
  return (
    <>
      <AirCoil at={at} fans={2} carries={['suctionGas', 'liquid']} />
      <g transform={place({ at: [at[0], at[1] - 57] })} fill="none" stroke={colorOf('suctionGas')}>
        {spread(6, 60).map((angle) => (
          <path
            key={angle}
            d="M0 0H11M9.5-3.5 6 0 9.5 3.5"
            transform={`rotate(${angle})`}
            strokeWidth={1.3}
          />
        ))}
      </g>
    </>
  )
}

/** Its four pipes join it 45 to the left and right of its centre, from above and from below. */
export function PlateHeatExchanger({ at }: { at: Point }) {
  const { metal, darkMetal } = useInks()
  // The end bars come last, to cover the long edges of the plate pack at -24 and 24.
  return (
    <g transform={place({ at })}>
      <rect x={-62} y={-24} width={124} height={48} fill={metal} />
      <path
        d={spread(7, 6)
          .map((y) => `M-61 ${y}H61`)
          .join('')}
        stroke={darkMetal}
        strokeWidth={1.5}
      />
      <path d="M-62-24 62 24M-62 24 62-24" strokeWidth={1.5} />
      <path d="M-67-28H67v6H-67ZM-67 22H67v6H-67Z" />
    </g>
  )
}

export function Radiator({ at }: { at: Point }) {
  const { tintOf } = useInks()
  // The two rails have their middles 16 above and below the centre. Pipes should meet them there:
  // at y 234 and 266 for a radiator at y 250.
  return (
    <g transform={place({ at })} fill={tintOf('warmWater', 0.85)}>
      <path d="M-40-20H40v8H-40ZM-40 12H40v8H-40Z" />
      {spread(6, 13).map((x) => (
        <rect key={x} x={x - 4.5} y={-28} width={9} height={56} rx={4.5} />
      ))}
    </g>
  )
}

/** Its pipe joins it from the left. */
export function WaterTap({ at }: { at: Point }) {
  const { metal, colorOf } = useInks()
  return (
    <g transform={place({ at })} fill={metal}>
      <path d="M-5-6v-8H5v8M0-14v-6M-9-20H9" />
      <path d="M-18-6H12A16 16 0 0 1 28 10v6H16v-5a5 5 0 0 0-5-5H-18ZM-18-10V10" />
      <path d="M22 23c-9 12-5 17 0 17s9-5 0-17" fill={colorOf('warmWater')} stroke="none" />
    </g>
  )
}

/** The outline around machines that are controlled as one. */
export function Enclosure({ d }: { d: string }) {
  // Draw it before what it encloses: its fill is partly opaque and would dim anything beneath it.
  const { darkMetal } = useInks()
  return <path d={d} fillOpacity={0.6} stroke={darkMetal} strokeWidth={1.5} />
}
