/**
 * Maps the named spinner sizes to pixel texts; a missing or unlisted size gets the medium one,
 * 48px.
 */
export enum SpinnerSize {
  xxSmall = -1,
  xSmall = 0,
  small = 1,
  medium = 2,
  large = 3,
}

const PIXELS = {
  [SpinnerSize.xxSmall]: 8,
  [SpinnerSize.xSmall]: 24,
  [SpinnerSize.small]: 32,
  [SpinnerSize.medium]: 48,
  [SpinnerSize.large]: 64,
}

export function spinnerSizeToPx(size: SpinnerSize = SpinnerSize.medium) {
  return `${PIXELS[size] ?? PIXELS[SpinnerSize.medium]}px`
}
