/*
 * Draws a compressor as an inline SVG whose running state is set as a data attribute, from which
 * the styles choose colours and motion. It is hidden from screen readers, so the state has to be
 * given in words elsewhere.
 */
import { keyframes, styled } from '@/design/foundation/styling/styled'

/**
 * Equals the height of the view box, so one drawing unit is one pixel; change both together.
 */
export const PICTURE_HEIGHT = 64

/** A piston compressor, cut open. Running, it is dark and moves; stopped, it is pale and still. */
export function CompressorPicture({ isRunning }: { isRunning: boolean }) {
  return (
    <Picture
      width={59}
      height={PICTURE_HEIGHT}
      viewBox="0 0 59 64"
      aria-hidden
      data-running={isRunning}
    >
      {/* The pipes, the cylinder's head and fins, and the feet. */}
      <path d="M21 8H11a4 4 0 0 0-4 4v7M38 8h10a4 4 0 0 0 4-4V2M14 15h5M14 20h5M14 25h5M40 15h5M40 20h5M40 25h5M18 56l-3 6M41 56l3 6M9 62h41" />
      <rect className="solid" x={18} y={4} width={23} height={6} rx={2} />
      <path className="housing" d="M20 10v22.5a16 16 0 1 0 19 0V10z" />
      <g className="wheel">
        <circle className="lamp" cx={29.5} cy={45.5} r={10} />
        <path d="M29.5 37.5v3M22.6 49.5l2.6-1.5M36.4 49.5l-2.6-1.5" />
      </g>
      <path className="rod" d="M29.5 23v22.5" />
      <circle className="solid" cx={29.5} cy={45.5} r={2} />
      <rect className="solid piston" x={24} y={15} width={11} height={8} rx={1} />
    </Picture>
  )
}

/**
 * Starts and ends at the top: the piston's upper edge goes from 15 down to 22 and back.
 */
const stroke = keyframes`
  50% { transform: translateY(7px); }
`

const rock = keyframes`
  25% { transform: rotate(4deg); }
  75% { transform: rotate(-4deg); }
`

/**
 * Turns about the wheel's centre at 29.5, 45.5, set as transform-origin below. All three motions
 * last one second, which keeps piston, rod and wheel in step.
 */
const turn = keyframes`
  to { transform: rotate(360deg); }
`

const Picture = styled('svg')`
  color: ${({ theme }) => theme.palette.black[40]};
  fill: none;
  stroke: currentColor;
  stroke-width: 2;
  stroke-linecap: round;
  stroke-linejoin: round;

  .solid {
    fill: currentColor;
  }
  .housing {
    fill: ${({ theme }) => theme.palette.common.white};
  }
  .rod {
    stroke-width: 3;
  }
  .rod,
  .wheel {
    transform-origin: 29.5px 45.5px;
  }

  &[data-running='true'] {
    color: ${({ theme }) => theme.palette.black[80]};

    .lamp {
      fill: ${({ theme }) => theme.palette.success.main};
    }

    @media (prefers-reduced-motion: no-preference) {
      .piston {
        animation: ${stroke} 1s ease-in-out infinite;
      }
      .rod {
        animation: ${rock} 1s linear infinite;
      }
      .wheel {
        animation: ${turn} 1s linear infinite;
      }
    }
  }
`
