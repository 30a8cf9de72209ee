/**
 * The router undoes a guarded Back by the difference between the numbers that it gives its history
 * entries. One made by typing an address has none: typing would pass every guard, and undoing a
 * Back from there would go by 0, which reloads the page.
 *
 * To be called before the router is made, so that it finds the number. Gives the call that notes
 * where the router has gone by itself.
 */
export function numberTypedEntries(): () => void {
  const read = () => ({ href: location.href, idx: Number(history.state?.idx ?? 0) })
  let last = read()

  addEventListener('popstate', () => {
    if (typeof history.state?.idx !== 'number') {
      // The address that is shown already replaces its entry.
      const idx = location.href === last.href ? last.idx : last.idx + 1
      history.replaceState({ ...history.state, idx }, '')
    }
    last = read()
  })

  return () => {
    last = read()
  }
}
