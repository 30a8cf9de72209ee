/** Nothing, a blank text, or a record or list without entries. Zero and false are not empty. */
export function isEmpty(value: unknown) {
  if (typeof value === 'string') return value.trim() === ''
  if (typeof value === 'object') return Object.keys(value ?? {}).length === 0
  return value === undefined
}
