/** ln(absolute bar) = a - b / kelvin: the saturation line, closely enough for a store's range. */
const SATURATION = { R448A: { a: 11.33, b: 2620 }, R744: { a: 10.83, b: 1987 } }

export type Refrigerant = keyof typeof SATURATION

export function saturationTemperature(refrigerant: Refrigerant, gaugePressure: number) {
  const { a, b } = SATURATION[refrigerant]
  return b / (a - Math.log(gaugePressure + 1)) - 273
}

export function saturationPressure(refrigerant: Refrigerant, temperature: number) {
  const { a, b } = SATURATION[refrigerant]
  return Math.exp(a - b / (temperature + 273)) - 1
}
