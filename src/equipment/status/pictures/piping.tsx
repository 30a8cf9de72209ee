/*
 * Draws pipes, flow arrows, valves and sensors for the diagrams. Valves and arrows are drawn
 * facing right and turned by `place`, while pipes and sensors use the diagram's coordinates
 * directly.
 */
import { type Direction, type Placed, type Point, place } from './drawing'
import type { Medium } from './media'
import { useInks } from './useInks'

interface PipeProps {
  carries: Medium
  /** An SVG path. */
  d: string
  /**
   * The tip lies 8 beyond the given point: an arrow down at y 220 reaches 228, which has to fit
   * the diagram's height. Position is the React key, so no two arrows of a pipe may share a point.
   */
  arrows?: readonly (readonly [...Point, Direction])[]
  /** Where it branches. Lines that cross without such a dot are not joined. */
  tees?: readonly Point[]
}

/** Pipes are drawn first, from centre to centre: the symbols cover their ends. */
export function Pipe({ carries, d, arrows = [], tees = [] }: PipeProps) {
  const color = useInks().colorOf(carries)
  // Butt caps end the line exactly at its last point, so it does not run over a pipe of another
  // colour that starts there.
  return (
    <g fill={color} stroke="none">
      <path d={d} fill="none" stroke={color} strokeWidth={3.5} strokeLinecap="butt" />
      {arrows.map(([x, y, to]) => (
        <path key={`${x} ${y}`} d="M8 0-7 7.5-4 0-7-7.5Z" transform={place({ at: [x, y], to })} />
      ))}
      {tees.map(([x, y]) => (
        <circle key={`${x} ${y}`} cx={x} cy={y} r={4.5} />
      ))}
    </g>
  )
}

export function AirArrow({ carries, ...placed }: Placed & { carries: Medium }) {
  const fill = useInks().colorOf(carries)
  return (
    <path d="M-13-3.5H2V-9L14 0 2 9V3.5H-13Z" transform={place(placed)} fill={fill} stroke="none" />
  )
}

const VALVE_BODY = 'M-17-9 17 9V-9L-17 9Z'

/** Facing right, its motor stands above the pipe and its third port points down. */
export function MotorValve({ isThreeWay, ...placed }: Placed & { isThreeWay?: boolean }) {
  const { metal } = useInks()
  // Facing left, the symbol is turned by 180 degrees: the motor hangs below the pipe and the third
  // port points up. Only the letter is turned back, to stay readable.
  const isUpsideDown = placed.to === 'left'
  return (
    <g transform={place(placed)}>
      <path d="M0 0V-18" />
      {isThreeWay && <path d="M0 0-9 17H9Z" />}
      <path d={VALVE_BODY} />
      <g transform={`translate(0 -28) rotate(${isUpsideDown ? 180 : 0})`}>
        <circle r={10} fill={metal} />
        <path d="M-4.5 4V-4L0 2 4.5-4V4" fill="none" strokeWidth={1.5} />
      </g>
    </g>
  )
}

export function ExpansionValve(placed: Placed) {
  const { metal } = useInks()
  // The stroke is scaled along with the shape, so 2.4 is drawn as 1.92.
  return (
    <g transform={`${place(placed)} scale(0.8)`} strokeWidth={2.4}>
      <path d={`${VALVE_BODY}M0 0V-16`} />
      <path d="M-10-16a10 9 0 0 1 20 0Z" fill={metal} />
    </g>
  )
}

export function CheckValve(placed: Placed) {
  return <path d="M-6-7 6 0-6 7ZM6-7V7" transform={place(placed)} />
}

export type SensorKind = 'T' | 'P' | 'TC'

/** An instrument bubble: temperature, pressure, or the controller that holds a temperature. */
export function Sensor({ kind, at: [x, y], tap }: { kind: SensorKind; at: Point; tap?: Point }) {
  const { line } = useInks()
  const isController = kind === 'TC'
  // The line to the tap starts at the bubble's centre, so the bubble has to follow it and cover
  // that end. A controller gets a dashed line without a dot at its end. The text is set 5 lower
  // because its y is the baseline, not the middle.
  return (
    <g>
      {tap && (
        <path
          d={`M${x} ${y}L${tap.join(' ')}`}
          strokeDasharray={isController ? '2 5' : undefined}
        />
      )}
      {tap && !isController && <circle cx={tap[0]} cy={tap[1]} r={2.5} fill={line} />}
      <circle cx={x} cy={y} r={isController ? 14 : 12} />
      <text
        x={x}
        y={y + 5}
        textAnchor="middle"
        fontSize={14}
        fontWeight="bold"
        fill={line}
        stroke="none"
      >
        {kind}
      </text>
    </g>
  )
}
