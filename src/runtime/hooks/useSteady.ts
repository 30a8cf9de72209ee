import { useState } from 'react'
import { isDeepEqual } from '@/lib/equality'

/** Keeps its identity while it is equal, so that its readers are not drawn again. */
export function useSteady<Value>(value: Value): Value {
  const [steady, setSteady] = useState(value)
  if (isDeepEqual(steady, value)) return steady
  setSteady(value)
  return value
}
