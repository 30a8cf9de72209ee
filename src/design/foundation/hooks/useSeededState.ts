import { useState } from 'react'

/** A widget's own state that is set back to `seed` whenever the owner changes that. */
export function useSeededState<Value>(seed: Value, initial: Value = seed) {
  const [state, setState] = useState({ seed, value: initial })
  if (!Object.is(state.seed, seed)) setState({ seed, value: seed })
  return [state.value, (value: Value) => setState({ seed, value })] as const
}
