const CIRCLE = ring(12, 12, 9)
const SHEETS = 'M8 6h13v15H8zM4 17V2.5h13'
const PLAN = 'M3 3h18v18H3zM3 8h6M14 3v5h7'

/** Centre lines on the 24 by 24 grid of the package's glyphs, stroked as thick as their outlines. */
export const equipmentGlyphs = {
  AhuGlyph: `M2 5h20v13H2zM8 5v13M2 18 8 5M5 18v3M19 18v3${fan(15, 12, 3.8)}`,
  CaseEvaporatorGlyph: `M3 3h18v18H3zM3 7.5h12.5a2.2 2.2 0 0 1 0 4.5h-7a2.2 2.2 0 0 0 0 4.5H21`,
  CaseFanGlyph: `M3 3h18v18H3z${fan(12, 12.8, 6)}`,
  CondenserGlyph:
    'M2 11h20v9H2zM7 11v9M12 11v9M17 11v9M7 8V3M4.5 5.5 7 3l2.5 2.5M17 8V3M14.5 5.5 17 3l2.5 2.5',
  DefrostGlyph: `${flake(9, 9, 7)}M17.5 13c2 2.6 3.5 4 3.5 5.7a3.5 3.3 0 0 1-7 0c0-1.7 1.5-3.1 3.5-5.700z`,
  DiagnosticCircleGlyph: `${CIRCLE}M6 12h2.5l2-4 3 8 2-4H18`,
  HeatReclaimGlyph: `M21 12a9 9 0 1 1-3-6.7M19 2v4h-4${wave(9.5)}${wave(14)}`,
  HPControlGlyph: `${ring(12, 10, 7.5)}M12 10.5l3-3.5M12 17.5V21M3 21h18`,
  HVACCopyGlyph: `${SHEETS}${fan(14.5, 13.5, 3.8)}`,
  HVACLayoutGlyph: `${PLAN}${fan(12, 14.5, 3.8)}`,
  HvacGlyph: `M2 3h20v12H2zM6 7h2M6 11h2${fan(15, 9.5, 3.4)}M7 18.5 6 22M12 18.5V22M17 18.5l1 3.5`,
  PackRackGlyph: `M2 3h20M2 21h20${ring(6, 12, 4)}${ring(18, 12, 4)}M6 3v5M18 3v5M6 16v5M18 16v5M6 12h.01M18 12h.01`,
  PumpGlyph: `${CIRCLE}M8 4.5 21 12 8 19.5`,
  ReceiverGlyph:
    'M6 9a6 4 0 0 1 12 0v7a6 4 0 0 1-12 0zM12 5V2M6 13q3-2 6 0t6 0M8 19.5V22M16 19.5V22',
  RefrigCopyGlyph: `${SHEETS}${flake(14.5, 13.5, 3.8)}`,
  RefrigLayoutGlyph: `${PLAN}${flake(12, 14.5, 3.6)}`,
  RefrigerationGroupGlyph: `${flake(12, 6.5, 4.5)}${flake(6, 17, 4.5)}${flake(18, 17, 4.5)}`,
  RtuGlyph: `M5 3h14v12H5zM2 22v-7h20v7M7 19h2M15 19h2${fan(12, 9.5, 3.4)}`,
  SuctionGroupGlyph: `${CIRCLE}M7 4.8l13 4.4M7 19.2l13-4.4`,
  ValveGlyph: 'M3 10v10l18-10v10zM12 15V8M8 8a4 4 0 0 1 8 0z',
}

function ring(x: number, y: number, radius: number) {
  const half = `a${radius} ${radius} 0 0 0`
  return `M${x - radius} ${y}${half} ${2 * radius} 0${half} ${-2 * radius} 0`
}

function flake(x: number, y: number, radius: number) {
  const [across, up] = [radius * 0.866, radius / 2]
  const slant = (side: number) => `M${x - across} ${y - side * up}L${x + across} ${y + side * up}`
  return `M${x} ${y - radius}v${2 * radius}${slant(1)}${slant(-1)}`
}

function fan(x: number, y: number, radius: number) {
  const control = (degrees: number) => {
    const angle = (degrees * Math.PI) / 180
    return `${1.6 * radius * Math.sin(angle)} ${-1.6 * radius * Math.cos(angle)}`
  }
  const blade = (degrees: number) =>
    `M${x} ${y}c${control(degrees - 28)} ${control(degrees + 28)} 0 0`
  return [0, 120, 240].map(blade).join('')
}

function wave(x: number) {
  return `M${x} 8q2 2 0 4t0 4`
}
