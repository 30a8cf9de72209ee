import { useState } from 'react'

/** The last value that there was for this `scope`, while a new one is on its way. */
export function useKept<Value>(value: Value | undefined, scope: string): Value | undefined {
  const [kept, keep] = useState({ value, scope })
  const isNew = value !== undefined && value !== kept.value
  if (kept.scope !== scope || isNew) keep({ value, scope })
  return value ?? (kept.scope === scope ? kept.value : undefined)
}
