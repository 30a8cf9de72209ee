import { mdiBell, mdiSnowflakeMelt } from '@mdi/js'
import { svgBase64 } from '../canvas/svgPictures'

// Each is a picture of its own, as base64 text: it cannot take its colours from the theme.
const RED = '#E2000F'
const YELLOW = '#F1C40F'
const GREEN = '#1AC632'
const WHITE = '#fff'

/**
 * It blinks by itself, and all of them in step, since a page has each picture only once. Two still
 * phases in turn: one that fades, or any animation of the page's own, has the browser paint 60 times
 * a second, all day. And it never ends: one that begins anew after each end stops for good in Safari,
 * once the page has been held up.
 */
const BLINK =
  '<animate attributeName="visibility" values="visible;hidden" calcMode="discrete" dur="2s" repeatCount="indefinite"/>'

export function getAlarmIconSvg(isSelected = false) {
  if (isSelected) return selectedBadge(RED, mdiBell)
  const phase = (ground: string, bell: string) => innerSquare(ground) + glyph(mdiBell, bell)
  // A picture doesn't hear of this setting. Outside a page nobody has it.
  const isStill = globalThis.matchMedia?.('(prefers-reduced-motion: reduce)').matches
  const peak = `<g>${isStill ? '' : BLINK}${phase(RED, WHITE)}</g>`
  return badge(RED, WHITE, phase(WHITE, RED) + peak)
}

export function getDefrostIconSvg(isSelected = false) {
  if (isSelected) return selectedBadge(YELLOW, mdiSnowflakeMelt)
  return badge(YELLOW, WHITE, innerSquare(YELLOW) + glyph(mdiSnowflakeMelt, WHITE))
}

/** Marks a point whose value is still awaited. */
export function getLoadingIconSvg() {
  const turn =
    '<animateTransform attributeName="transform" type="rotate" from="0 19 19" to="360 19 19" dur="1s" repeatCount="indefinite"/>'
  const ring = '<circle cx="19" cy="19" r="18" stroke-opacity=".5"/>'
  const arc = `<path d="M37 19A18 18 0 0 0 19 1">${turn}</path>`
  return svgBase64(38, 38, `<g fill="none" stroke="${GREEN}" stroke-width="2">${ring}${arc}</g>`)
}

function selectedBadge(color: string, path: string) {
  const veil = `<rect x="1" y="1" width="28" height="28" rx="4" fill="${WHITE}" opacity=".2"/>`
  return badge(color, color, veil + glyph(path, WHITE))
}

function badge(outline: string, fill: string, content: string) {
  const square = `<rect x=".5" y=".5" width="29" height="29" rx="4" fill="${fill}" stroke="${outline}"/>`
  return svgBase64(30, 30, square + content)
}

function innerSquare(fill: string) {
  return `<rect x="2.5" y="2.5" width="25" height="25" rx="3" fill="${fill}"/>`
}

function glyph(path: string, fill: string) {
  return `<path transform="translate(4.2 4.2) scale(.9)" d="${path}" fill="${fill}"/>`
}
