/** By the name of each long list that is shown: the way to scroll to one of its rows. */
export type RowScrollers = Map<string, (position: number) => void>

const MOST_FRAMES = 60
const SETTLING_FRAMES = 4

/**
 * Gives a field the focus and brings it into view. That takes some frames: its section may have to
 * open, its row to be drawn, and the rows around it to be measured.
 */
export function revealField(path: string, rowScrollers: RowScrollers) {
  const [list = '', position] = path.split('.')
  let framesLeft = MOST_FRAMES
  let settledFrames = 0
  let focused: HTMLElement | null = null

  function step() {
    const field = document.getElementById(path)
    // The user has gone on.
    if (field && field === focused && field !== document.activeElement) return
    // A row can be pushed out of the page again while those above it are measured.
    if (field !== focused) field?.focus({ preventScroll: true })
    focused = field
    if (field) field.scrollIntoView({ block: 'center' })
    else rowScrollers.get(list)?.(Number(position))

    settledFrames = field ? settledFrames + 1 : 0
    framesLeft -= 1
    if (framesLeft > 0 && settledFrames < SETTLING_FRAMES) requestAnimationFrame(step)
  }
  requestAnimationFrame(step)
}
