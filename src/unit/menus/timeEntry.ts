import type { HourFormat } from './itemTimes'

// The text of a time field is always "hh:mm". A keystroke overwrites a digit and never moves one.

interface TimeEntry {
  text: string
  /** The number of characters before the insertion point. */
  caret: number
}

const CLOCKS = {
  '12': {
    pattern: /^(?:1[0-2]|0\d):[0-5]\d$/,
    firstDigitLimit: 1,
    secondDigitLimit: 2,
  },
  '24': {
    pattern: /^(?:0?\d|1\d|2[0-3]):[0-5]\d$/,
    firstDigitLimit: 2,
    secondDigitLimit: 3,
  },
}

/**
 * What the field holds after a keystroke. `edited` is what the browser made of `oldText`, and
 * `typed` what it put in, if anything. A keystroke that gives no time is dropped.
 */
export function applyTimeEdit(
  format: HourFormat,
  oldText: string,
  edited: TimeEntry,
  typed?: string,
): TimeEntry {
  const { pattern } = CLOCKS[format]
  const dropped = { text: oldText, caret: Math.max(edited.caret - (typed?.length ?? 1), 0) }

  if (typed && typed.length > 1) {
    const pasted = typed.trim().padStart(5, '0')
    return pattern.test(pasted) ? { text: pasted, caret: pasted.length } : dropped
  }
  if (typed && !/\d/.test(typed)) return dropped
  const result = typed
    ? applyTypedDigit(format, edited.caret, typed, oldText)
    : applyDeletion(edited, oldText)
  return pattern.test(result.text) ? result : dropped
}

function applyTypedDigit(format: HourFormat, caret: number, digit: string, old: string): TimeEntry {
  const { firstDigitLimit, secondDigitLimit } = CLOCKS[format]
  if (caret === 1) {
    if (Number(digit) > firstDigitLimit)
      return { text: replaceChars(old, 0, `0${digit}`), caret: 3 }
    const hours = Number(old[1]) > secondDigitLimit ? `${digit}0` : digit
    return { text: replaceChars(old, 0, hours), caret }
  }
  // The caret never rests before the colon.
  if (caret === 3) return { text: replaceChars(old, 3, digit), caret: 4 }
  return { text: replaceChars(old, caret - 1, digit), caret: caret === 2 ? 3 : caret }
}

/** Zeros take the place of the digits that were removed. */
function applyDeletion({ text, caret }: TimeEntry, old: string): TimeEntry {
  const removed = old.slice(caret, caret + old.length - text.length)
  return {
    text: replaceChars(old, caret, removed.replace(/\d/g, '0')),
    caret: caret === 3 ? 2 : caret,
  }
}

function replaceChars(text: string, position: number, insertion: string): string {
  return text.slice(0, position) + insertion + text.slice(position + insertion.length)
}
