/**
 * Defines a measured value with an optional upper limit and prints such values as an aligned
 * table, with a verdict for those that have a limit.
 */
export interface Figure {
  name: string
  value: number
  unit?: 'KB' | 'ms' | '%'
  /** The most that the value should be. */
  aim?: number
}

export function printFigures(figures: Figure[]) {
  const nameWidth = Math.max(...figures.map(({ name }) => name.length))
  const printLine = (name: string, figure: string, aim: string, verdict = '') =>
    console.log(`${name.padEnd(nameWidth)}${figure.padStart(11)}${aim.padStart(11)}  ${verdict}`)

  printLine('Measure', 'Figure', 'At most')
  for (const { name, value, unit, aim } of figures) {
    const show = (amount: number) => `${Math.round(amount)}${unit ? ` ${unit}` : ''}`
    if (aim === undefined) printLine(name, show(value), '')
    else printLine(name, show(value), show(aim), Math.round(value) <= aim ? 'met' : 'MISSED')
  }
}
