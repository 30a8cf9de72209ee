/**
 * Holds the colour ramps and derives shades from single colours. The functions darken and lighten
 * move the channels towards 0 or 255 through mix, while alpha keeps them and writes an rgba text.
 * All three parse with channelsOf and return a colour it cannot read unchanged. The chart colours
 * appear twice in the result, at the top level and under dataVisualization.
 */
const dataVisualization = {
  red: { 100: '#E2000F' },
  yellow: { 100: '#F1C40F' },
  amber: { 100: '#FFAA00' },
  green: { 100: '#14C510' },
  turquoise: { 100: '#1BBC9B' },
  blue: { 100: '#46b9f3' },
  darkBlue: { 100: '#34495E' },
  deepBlue: { 100: '#1F61A3' },
  magenta: { 100: '#E30177' },
  purple: { 100: '#9B5885' },
}

/** Named ramps: step 100 is the full colour, lower steps are lighter. */
export const colors = Object.freeze({
  black: {
    100: '#303030',
    80: '#484848',
    60: '#969696',
    40: '#BFBEBE',
    20: '#D8D8D9',
    10: '#F4F4F4',
  },
  grey: {
    100: '#686868',
    80: '#969696',
    60: '#BFBEBE',
    40: '#D8D8D9',
    20: '#F4F4F4',
    10: '#FAFAFA',
  },
  blueGrey: {
    100: '#303030',
    80: '#484848',
    60: '#686868',
    40: '#BFBEBE',
    20: '#D8D8D9',
    10: '#F4F4F4',
  },
  deepRed: {
    100: '#B6000F',
    80: '#C44A34',
    60: '#D3785E',
    40: '#E2A690',
    20: '#F1D3C7',
    10: '#F8E9E3',
  },
  ...dataVisualization,
  common: { white: '#FFFFFF', bg: '#FAFAFA' },
  divergingColors: {
    deepBlue: { 100: '#1F61A3', 60: '#4D81B7', 40: '#A6C0DB', 20: '#D3E0ED', 10: '#E9EFF6' },
    deepRed: { 100: '#B6000F', 60: '#D3785E', 40: '#E2A690', 20: '#F1D3C7', 10: '#F8E9E3' },
    defrostStroke: { 100: '#F1C40F' },
    defrostFill: { 100: '#F9F73E' },
  },
  dataVisualization,
})

// Shades mix the channels. Moving the lightness instead turns the yellow, amber and blue chart
// tints pure white.

export function darken(color: string, amount: number) {
  return mix(color, 0, amount)
}

export function lighten(color: string, amount: number) {
  return mix(color, 255, amount)
}

export function alpha(color: string, opacity: number) {
  const channels = channelsOf(color)
  return channels ? `rgba(${channels.join(', ')}, ${opacity})` : color
}

function mix(color: string, target: number, amount: number) {
  const channels = channelsOf(color)
  // An amount of 0 or less gives back the very text that came in, including its letter case.
  if (!channels || amount <= 0) return color
  // Each channel covers the given share of its way to the target, at most all of it. Lightening
  // #F1C40F by 0.5 takes 241 to 248, 196 to 226 and 15 to 135, which makes #f8e287.
  const mixed = channels.map((value) => Math.round(value + (target - value) * Math.min(amount, 1)))
  // The padding keeps two digits per channel; without it a value below 16 would shorten the
  // colour.
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`
}

function channelsOf(color: string) {
  // Only six-digit hex matches. Short hex, colour names and rgba texts give undefined, which the
  // callers test for.
  const digits = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color)
  return digits?.slice(1).map((pair) => Number.parseInt(pair, 16))
}
