/** The box as it was at a key or mouse event, before the text changed. */
export interface CaretRecord {
  text: string
  start: number
  end: number
  key?: string
}

/**
 * Where the caret belongs in the redrawn text: before what followed it, wherever a formatter has
 * moved that. Nothing when the browser's own position is as good as any.
 */
export function caretAfterRedraw(record: CaretRecord, text: string, differsFromOwner: boolean) {
  const { start, key } = record
  const following = record.text.slice(record.end)
  const ending = longestEnding(following, text)
  if (!ending && differsFromOwner) {
    if (!following) return text.length
    return key === 'Backspace' ? start - 1 : key === 'Delete' ? start : start + 1
  }
  // The formatter put back what the key removed: step over it.
  if (text === record.text && key === 'Backspace') return start - 1
  if (text === record.text && key === 'Delete') return start + 1
  if (!ending) return undefined
  return key === 'Delete' && record.text[start - 1] === ending[0]
    ? start
    : text.length - ending.length
}

function longestEnding(following: string, text: string) {
  let ending = following
  while (!text.endsWith(ending)) ending = ending.slice(1)
  return ending
}
