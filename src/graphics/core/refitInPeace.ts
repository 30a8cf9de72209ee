/** As long as a slow double click, whose first half opens the panel and must not move the label. */
const PAUSE_MS = 500

/** Fits a drawing after a change of its room, but never under a pressed pointer. Gives the way to call it off. */
export function refitInPeace(refit: () => void) {
  const waiting = new AbortController()
  let timer: ReturnType<typeof setTimeout>
  const hold = () => clearTimeout(timer)
  function wait() {
    hold()
    timer = setTimeout(() => {
      waiting.abort()
      refit()
    }, PAUSE_MS)
  }

  wait()
  const options = { capture: true, signal: waiting.signal }
  addEventListener('pointerdown', hold, options)
  addEventListener('pointerup', wait, options)
  return () => {
    hold()
    waiting.abort()
  }
}
