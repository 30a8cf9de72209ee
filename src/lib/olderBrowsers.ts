/**
 * The first import of the page and of the PDF worker. It adds the array methods that Chrome and Edge 109
 * lack, the last ones for Windows 7 and 8.1: a build lowers the syntax for them, but adds no method.
 */
const METHODS = {
  toReversed(this: unknown[]) {
    return [...this].reverse()
  },

  toSorted(this: unknown[], compare?: (a: unknown, b: unknown) => number) {
    return [...this].sort(compare)
  },

  // Passed on as they came: without a count, `splice` takes all that follows.
  toSpliced(this: unknown[], ...change: [start: number, count: number, ...added: unknown[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },

  with(this: unknown[], index: number, value: unknown) {
    const copy = [...this]
    const whole = Math.trunc(index) || 0
    const place = whole < 0 ? whole + copy.length : whole
    if (!(place in copy)) throw new RangeError(`There is no index ${index}`)
    copy[place] = value
    return copy
  },
}

for (const [name, value] of Object.entries(METHODS)) {
  if (name in Array.prototype) continue
  // Not assigned, or each `for … in` over an array would come to it.
  Object.defineProperty(Array.prototype, name, { value, writable: true, configurable: true })
}

// Nothing else starts then, and the page keeps its text that asks for a current browser. Workers have
// no `CSS`, and such a page starts none.
if (typeof CSS !== 'undefined' && !CSS.supports('width', '1cqw')) {
  throw new Error('This browser is too old for the program')
}
