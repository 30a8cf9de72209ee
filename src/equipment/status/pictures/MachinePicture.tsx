/*
 * Draws a picture of one machine, chosen by its type, as an SVG hidden from assistive technology.
 * The outer component sets default fill and stroke on a group, and the chosen machine's shapes
 * inherit them unless they set their own. Colours come from the theme through `useInks`.
 */
import type { ComponentType } from 'react'
import { FAN_BLADE, spread } from './drawing'
import { useInks } from './useInks'

export type MachineType = 'compressor' | 'fan' | 'pump' | 'louver-open' | 'louver-closed'

interface MachinePictureProps {
  type: MachineType
  width: number
  height: number
  opacity?: number
}

/**
 * Width, height and opacity pass straight to the svg. Where their ratio differs from that of the
 * 96 by 80 view box, the picture is scaled evenly and centred, not stretched.
 */
export function MachinePicture({ type, ...size }: MachinePictureProps) {
  const { line, metal } = useInks()
  // The capital matters: JSX reads a lower-case name as the name of an element, not as a variable.
  const Machine = MACHINES[type]
  return (
    <svg viewBox="0 0 96 80" {...size} aria-hidden="true" data-testid={`machine-${type}`}>
      <g fill={metal} stroke={line} strokeWidth={1.5} strokeLinecap="round" strokeLinejoin="round">
        <Machine />
      </g>
    </svg>
  )
}

/**
 * The Record type makes the compiler demand an entry for each machine type. The arrow function
 * must stay at module level: made during a render, it would be a new component type each time, and
 * React would remount it.
 */
const MACHINES: Record<MachineType, ComponentType> = {
  compressor: Compressor,
  fan: Fan,
  pump: Pump,
  'louver-open': () => <Louver isOpen />,
  'louver-closed': Louver,
}

/** Semi-hermetic: the motor at the left, the cylinder heads above the crankcase at the right. */
function Compressor() {
  const { paint, metal, darkMetal, paper, colorOf } = useInks()
  // Later shapes cover earlier ones, so the pipes come first: their ends, at x 12 and x 76, vanish
  // under the motor and the cylinder head.
  return (
    <>
      <path d="M12 42H6V22" fill="none" stroke={colorOf('suctionGas')} strokeWidth={4} />
      <path d="M76 18H90V8" fill="none" stroke={colorOf('dischargeGas')} strokeWidth={4} />
      <path d="M22 62 19 70H35L32 62M62 62 59 70H75L72 62" fill={darkMetal} />
      <rect x={12} y={70} width={72} height={4} rx={1} />
      <rect x={22} y={22} width={18} height={11} rx={1.5} />
      <path d="M50 32H20a9 9 0 0 0-9 9V53a9 9 0 0 0 9 9H50Z" fill={paint} />
      <path d="M20 39H44M20 44.3H44M20 49.7H44M20 55H44" stroke={metal} />
      <rect x={80} y={41} width={7} height={16} rx={2} />
      <path d="M50 64V34l3-11H77l3 11V58a6 6 0 0 1-6 6Z" fill={paint} />
      <path d="M56 13V10M65 13V10M74 13V10" strokeWidth={3} strokeLinecap="butt" />
      <rect x={50} y={13} width={30} height={10} rx={2.5} />
      <path d="M57 28H73M56 33H74" stroke={metal} />
      <circle cx={65} cy={51} r={6} fill={paper} />
      <path d="M61.5 51a3.5 3.5 0 0 0 7 0Z" fill={colorOf('oil')} stroke="none" />
    </>
  )
}

function Fan() {
  const { paint, paper, line } = useInks()
  // Five blades 72 degrees apart fill the circle, and the hub follows to cover their roots. The
  // last path has lines of no length, which show as dots only because of the round caps inherited
  // from MachinePicture.
  return (
    <g transform="translate(48 40)">
      <rect x={-35} y={-35} width={70} height={70} rx={5} />
      <circle r={31} fill={paper} />
      {spread(5, 72).map((angle) => (
        <path key={angle} d={FAN_BLADE} transform={`rotate(${angle})`} fill={paint} />
      ))}
      <circle r={7.5} />
      <path d="M0 0h0M-29-29h0M29-29h0M-29 29h0M29 29h0" stroke={line} strokeWidth={3.5} />
    </g>
  )
}

/** Centrifugal: the volute with its two flanges at the left, the motor at the right. */
function Pump() {
  const { paint, metal, darkMetal, colorOf } = useInks()
  return (
    <>
      <path
        d="M2 46H10M29 6V16"
        stroke={colorOf('coldWater')}
        strokeWidth={6}
        strokeLinecap="butt"
      />
      <path d="M24 62 21 70H37L34 62M58 60 55 70H83L80 60" fill={darkMetal} />
      <rect x={14} y={70} width={74} height={4} rx={1} />
      <path d="M38 39H52V53H38ZM12 40H20V52H12ZM23 18H35V30H23Z" fill={darkMetal} />
      <rect x={8} y={35} width={4} height={22} rx={1} />
      <rect x={18} y={14} width={22} height={4} rx={1} />
      <rect x={18} y={26} width={22} height={39} rx={10} fill={paint} />
      <rect x={60} y={23} width={16} height={9} rx={1.5} />
      <path d="M84 32h3a6 6 0 0 1 6 6V54a6 6 0 0 1-6 6H84Z" />
      <rect x={50} y={31} width={34} height={30} rx={3} fill={paint} />
      <path d="M56 38H78M56 43.3H78M56 48.7H78M56 54H78M29 34V57" stroke={metal} />
    </>
  )
}

/** Open, its slats are seen edge-on, and the air passes between them. */
function Louver({ isOpen }: { isOpen?: boolean }) {
  const { paint, paper, colorOf } = useInks()
  // The slats sit at -21, -7, 7 and 21. Closed, each is 14 high, so together they fill the opening
  // from -28 to 28. Open, they are 5 high and leave gaps of 9, into which the rows of arrowheads
  // at -17, -3 and 11 are fitted.
  return (
    <g transform="translate(48 40)">
      <rect x={-35} y={-35} width={70} height={70} rx={5} />
      <rect x={-28} y={-28} width={56} height={56} fill={paper} />
      {spread(4, 14).map((y) => (
        <g key={y} transform={`translate(0 ${y})`}>
          <path d={isOpen ? 'M-28-5H28L32 0H-32Z' : 'M-28-7H28V7H-28Z'} fill={paint} />
          {!isOpen && <path d="M-24-3.5H24" stroke={paper} strokeOpacity={0.5} />}
        </g>
      ))}
      {isOpen && (
        <path
          d={spread(3, 16)
            .flatMap((x) => [-17, -3, 11].map((y) => `M${x - 3} ${y}l3 3 3-3`))
            .join('')}
          fill="none"
          stroke={colorOf('outdoorAir')}
        />
      )}
    </g>
  )
}
