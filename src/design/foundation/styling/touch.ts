/**
 * The `touch-action` of what one finger moves sideways, which the browser would take for Back. The
 * page still scrolls past it, and two fingers enlarge the page.
 */
export const SIDEWAYS_PULL = 'pan-y pinch-zoom'
