import { css } from 'styled-components'

/** The declarations of the ring that marks the keyboard's focus. Below 0 it lies inside. */
export function focusRing(offset: number, color?: string) {
  return css`
    outline: 2px solid ${({ theme }) => color ?? theme.palette.text.secondary};
    outline-offset: ${offset}px;
  `
}

/** Drawn inside the element, where a scrolling parent does not cut it off. */
export const innerFocusRing = css`
  &:focus-visible {
    ${focusRing(-2)}
  }
`

/** For a bar whose buttons fill it: what lies beside it would cover a ring around them. */
export const innerButtonRings = css`
  & button:focus-visible {
    outline-offset: -2px;
  }
`
