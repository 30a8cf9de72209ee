type Width = number | string | undefined

/** For `VirtualTable`: columns without a width share what the others leave of the room. */
export function shareWidths(widths: readonly Width[], room: number): number[] {
  const given = widths.map((width) => inPixels(width, room))
  const rest = room - given.reduce<number>((sum, width) => sum + (width ?? 0), 0)
  return given.map((width) => width ?? Math.max(0, rest) / countMissing(given))
}

/** For `SimpleVirtualTable`: columns without a width share the whole room, whatever others take. */
export function splitWidths(widths: readonly Width[], room: number): number[] {
  const given = widths.map((width) => inPixels(width, room))
  return given.map((width) => width ?? Math.floor(room / countMissing(given)))
}

function inPixels(width: Width, room: number) {
  const amount = Number.parseInt(String(width), 10)
  if (Number.isNaN(amount)) return undefined
  return String(width).includes('%') ? Math.floor((room * amount) / 100) : amount
}

function countMissing(widths: readonly (number | undefined)[]) {
  return widths.filter((width) => width === undefined).length
}
