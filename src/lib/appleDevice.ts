type Client = Pick<Navigator, 'userAgent' | 'maxTouchPoints'>

/** Nothing for a Mac: a recent iPad calls itself one, and only its touch screen gives it away. */
export function findAppleDevice({ userAgent, maxTouchPoints }: Client = navigator) {
  if (/iPad/.test(userAgent)) return 'iPad'
  if (/iPhone|iPod/.test(userAgent)) return 'iPhone'
  return /Macintosh/.test(userAgent) && maxTouchPoints > 1 ? 'iPad' : undefined
}
