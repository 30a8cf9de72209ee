import type { CSSProperties } from 'react'
import { createRoot } from 'react-dom/client'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { ThemeProvider } from '../theme/ThemeProvider'
import { Notice, SLIDE_MILLISECONDS } from './Notice'
import type { NotificationOptions } from './notificationTypes'

export type NoticeStack = ReturnType<typeof createNoticeStack>

interface Entry {
  options: NotificationOptions
  isLeaving: boolean
}

/** The notices of one corner, oldest first, in a drawing root of their own. */
export function createNoticeStack(container: Element, position: CSSProperties) {
  const host = container.appendChild(document.createElement('div'))
  const root = createRoot(host)
  const entries = new Map<string, Entry>()
  let unnamedCount = 0

  function add(options: NotificationOptions) {
    entries.set(options.key ?? `unnamed notice ${unnamedCount++}`, { options, isLeaving: false })
    draw()
  }

  function close(key: string) {
    const entry = entries.get(key)
    if (!entry || entry.isLeaving) return
    entry.isLeaving = true
    draw()
    setTimeout(() => {
      // Meanwhile the key may have gone to a new notice, or the stack may be gone.
      if (entries.get(key) !== entry) return
      entries.delete(key)
      draw()
    }, SLIDE_MILLISECONDS)
    entry.options.onClose?.()
  }

  function destroy() {
    const shown = [...entries.values()].filter(({ isLeaving }) => !isLeaving)
    entries.clear()
    host.remove()
    // The caller may be an effect, and no root can be unmounted while React is at work.
    queueMicrotask(() => root.unmount())
    for (const { options } of shown) options.onClose?.()
  }

  function draw() {
    root.render(
      <StackBox className="notification" style={position}>
        {[...entries].map(([key, { options, isLeaving }]) => (
          <ThemeProvider key={key} theme={options.theme}>
            <Notice options={options} isLeaving={isLeaving} onClose={() => close(key)} />
          </ThemeProvider>
        ))}
      </StackBox>,
    )
  }

  return { add, close, destroy }
}

// The gaps between the notices let clicks through to the page.
const StackBox = styled(Div)`
  position: fixed;
  z-index: 1000;
  width: 100%;
  max-width: min(325px, 100% - 32px);
  pointer-events: none;
`
