export type Dispatch<Action> = (action: Action) => void

export interface ReducerStore<State, Action> {
  getState: () => State
  dispatch: Dispatch<Action>
  /** Gives the call that ends the subscription. */
  subscribe: (listener: () => void) => () => void
}

/** Runs each action at once and exactly once, so its reducer may have side effects. */
export function createReducerStore<State, Action>(
  reducer: (state: State, action: Action) => State,
  initialState: State,
): ReducerStore<State, Action> {
  let state = initialState
  const listeners = new Set<() => void>()
  return {
    getState: () => state,
    dispatch(action) {
      state = reducer(state, action)
      for (const listener of listeners) listener()
    },
    subscribe(listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}
