const ROW = '[role=row], tr, li'
const TAB_STOP = '[tabindex="0"], a[href], button:enabled, input:enabled'

/**
 * Remembers the row of a list that has the focus. The function that it gives puts the focus on the row
 * that has taken its place, if nothing else has the focus: the row may be gone, as after its deletion,
 * or goes a moment later, as an acknowledged alarm's does with the next read.
 */
export function rememberFocusPlace(): () => void {
  const row = document.activeElement?.closest(ROW)
  const list = row?.parentElement
  const place = row && list ? Array.from(list.children).indexOf(row) : -1

  function focusNext() {
    if (!list || document.activeElement !== document.body) return
    const next = list.children[place] ?? list.lastElementChild
    // Without scrolling: the user may be reading elsewhere in the list.
    next?.querySelector<HTMLElement>(TAB_STOP)?.focus({ preventScroll: true })
  }

  return () => {
    focusNext()
    if (!list || !row?.contains(document.activeElement)) return
    const watch = new MutationObserver(() => {
      if (row.isConnected) return
      watch.disconnect()
      focusNext()
    })
    watch.observe(list, { childList: true })
    document.addEventListener('focusin', () => watch.disconnect(), { once: true })
  }
}
