import type { PropsWithChildren } from 'react'
import { keyframes } from 'styled-components'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'

/** A box that stays invisible for `delay` milliseconds and then fades in. */
export function FadeIn({ delay = 0, children }: PropsWithChildren<{ delay?: number }>) {
  return <FadingBox style={{ animationDelay: `${delay}ms` }}>{children}</FadingBox>
}

const FadingBox = styled(Div)`
  max-width: 100%;
  animation: ${keyframes`from { opacity: 0; }`} 450ms cubic-bezier(0.3, 0.3, 0.2, 1) backwards;
`
