/*
 * Two ready-made status icons, a green check and a red cross, each a fixed list of paths handed to
 * AnimatedPaths.
 */
import { AnimatedPaths, type AnimatedPathsProps } from './AnimatedPaths'

type AnimatedIconProps = Pick<AnimatedPathsProps, 'show' | 'styles' | 'testId'>

export function AnimatedCheckIcon(props: AnimatedIconProps) {
  return <AnimatedPaths {...props} color="#1AC632" items={CHECK} />
}

export function AnimatedCrossIcon(props: AnimatedIconProps) {
  return <AnimatedPaths {...props} color="#E2000F" items={CROSS} />
}

/**
 * Two half-turn arcs of radius 25.5, from x 67.5 to 16.5 and back, because SVG drops an arc that
 * ends where it starts.
 */
const CIRCLE = 'M67.5 42a25.5 25.5 0 0 1-51 0a25.5 25.5 0 0 1 51 0'
const CHECK = [CIRCLE, 'M29.1 44.1L36.3 51.3', 'M36.3 51.3L55 32.7']
const CROSS = [CIRCLE, 'M32.7 32.7L51.4 51.4', 'M32.7 51.3L51.4 32.6']
