/*
 * Draws the parts of an air duct: the air itself, dampers, filters, coils and fans. The air takes
 * an outline in the diagram's coordinates, while the other parts are drawn around the origin and
 * moved by `place`. The air has to be drawn first, since its fill would cover them.
 */
import { FAN_BLADE, type Placed, type Point, place, spread } from './drawing'
import type { Medium } from './media'
import { useInks } from './useInks'

/** The air in a stretch of duct. `d` is its closed outline. */
export function Air({ carries, d }: { carries: Medium; d: string }) {
  const { tintOf } = useInks()
  return <path d={d} fill={tintOf(carries, 0.85)} stroke="none" />
}

/** Opposed blades across a duct. */
export function Damper({ blades, ...placed }: Placed & { blades: number }) {
  const { line } = useInks()
  // Each blade takes 18 of the duct's height, so five fit a duct of 90 and three fit one of 54.
  // Neighbours tilt by 35 degrees in opposite directions.
  return (
    <g transform={place(placed)}>
      <rect x={-9} y={-blades * 9} width={18} height={blades * 18} strokeWidth={1.5} />
      {spread(blades, 18).map((y, index) => (
        <g key={y} transform={`translate(0 ${y}) rotate(${index % 2 ? 35 : -35})`}>
          <path d="M0-8V8" />
          <circle r={1.5} fill={line} />
        </g>
      ))}
    </g>
  )
}

export function Filter({ at }: { at: Point }) {
  // Five folds of 18 make up the height of 90.
  return (
    <g transform={place({ at })}>
      <rect x={-12} y={-45} width={24} height={90} />
      <path d={`M-12-45${'l24 9-24 9'.repeat(5)}`} fill="none" strokeWidth={1.5} />
    </g>
  )
}

/** A cooling coil is crossed and bears a minus; a heating coil has one diagonal and a plus. */
export function DuctCoil({ at, heats }: { at: Point; heats?: boolean }) {
  const { colorOf, tintOf } = useInks()
  // Only the colour of the medium is borrowed here; the coil does not say what flows in it.
  const medium = heats ? 'dischargeGas' : 'suctionGas'
  return (
    <g transform={place({ at })}>
      <rect x={-19} y={-45} width={38} height={90} fill={tintOf(medium)} />
      <path d={heats ? 'M-19 45 19-45' : 'M-19 45 19-45M-19-45 19 45'} strokeWidth={1.5} />
      <circle r={11} strokeWidth={1.5} />
      <path d={heats ? 'M-5 0H5M0-5V5' : 'M-5 0H5'} stroke={colorOf(medium)} strokeWidth={2.5} />
    </g>
  )
}

export function DuctFan({ at }: { at: Point }) {
  const { darkMetal } = useInks()
  // The hub comes after the blades to cover their roots.
  return (
    <g transform={place({ at })}>
      <circle r={33} />
      {spread(5, 72).map((angle) => (
        <path
          key={angle}
          d={FAN_BLADE}
          transform={`rotate(${angle})`}
          fill={darkMetal}
          strokeWidth={1.5}
        />
      ))}
      <circle r={7.5} />
    </g>
  )
}
