import { A } from '../styling/primitives'
import { styled } from '../styling/styled'

/** A link to a page outside the program. It opens in a new window. */
export const OutsideLink = styled(A).attrs(() => ({
  target: '_blank',
  rel: 'noreferrer',
  color: 'inherit',
  fontWeight: 'bold',
  textDecoration: 'underline',
}))``
