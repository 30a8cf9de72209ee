/** Records for the gallery's tables. */
export interface ExampleCase {
  id: string
  name: string
  address: number
  temperature: number
  status: string
  children?: ExampleCase[]
}

const KINDS = ['Dairy', 'Frozen food island by the checkouts', 'Meat', 'Produce', 'Deli']
const STATES = ['Cooling', 'Cooling', 'Defrost', 'Stopped']

/**
 * Depends on the index alone, so the same count gives the same records. Temperatures lie between
 * -22 and 6: index 1 gives 37 % 29 - 22 = -14.
 */
export function exampleCases(count: number): ExampleCase[] {
  return Array.from({ length: count }, (_, index) => ({
    id: `case-${index + 1}`,
    name: `${KINDS[index % KINDS.length]} ${index + 1}`,
    address: index + 1,
    temperature: ((index * 37) % 29) - 22,
    status: STATES[index % STATES.length] ?? '',
  }))
}
