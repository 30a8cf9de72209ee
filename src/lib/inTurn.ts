const lastTurns = new WeakMap<object, Promise<unknown>>()

/** Runs `work` once all earlier work for the same `owner` has ended, well or badly. */
export function inTurn<Result>(owner: object, work: () => Promise<Result>): Promise<Result> {
  const turn = (lastTurns.get(owner) ?? Promise.resolve()).then(work)
  lastTurns.set(
    owner,
    turn.catch(() => {}),
  )
  return turn
}
