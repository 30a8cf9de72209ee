import { keyframes } from 'styled-components'
import { Div, type DivProps } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { colors, darken } from '../../foundation/theme/colors'

const STOPS = [
  darken(colors.grey[10], 0.06),
  darken(colors.grey[20], 0.025),
  darken(colors.grey[20], 0.05),
]

const shimmer = keyframes`
  from { background-position: 0% 0%; }
  to { background-position: -75% 0%; }
`

/** A shimmering block where content is on its way. The caller gives it a size. */
export const SkeletonLoader = styled(Div).attrs(() => ({ borderRadius: 2 }))`
  background-image: linear-gradient(-90deg, ${STOPS.join()});
  background-size: 400% 400%;
  animation: ${shimmer} 1.4s ease-in-out infinite;
`

export const SkeletonBar = SkeletonLoader

export function SkeletonRepeat({ times, ...props }: DivProps & { times: number }) {
  return Array.from({ length: times }, (_, position) => <SkeletonBar key={position} {...props} />)
}
