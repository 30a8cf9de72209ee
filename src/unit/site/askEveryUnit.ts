import { isSessionLost } from '../wire/xmlError'
import type { UnitRecord } from './unitRecord'

/** Both in the order of the units, however the replies arrived. */
export interface SiteAnswers<Answer, Unit = UnitRecord> {
  answers: Map<Unit, Answer>
  failures: Map<Unit, Error>
}

/**
 * Asks all units, or all networks, at once. Never fails. It waits for the slowest, so a poll that
 * must not be held up by a hung unit reads each unit by itself.
 */
export async function askEveryUnit<Unit, Answer>(
  units: readonly Unit[],
  ask: (unit: Unit) => Promise<Answer>,
): Promise<SiteAnswers<Answer, Unit>> {
  const results = await Promise.allSettled(units.map(async (unit) => ask(unit)))
  const site: SiteAnswers<Answer, Unit> = { answers: new Map(), failures: new Map() }
  for (const [index, unit] of units.entries()) {
    const result = results[index]
    if (result?.status === 'fulfilled') site.answers.set(unit, result.value)
    else site.failures.set(unit, result?.reason)
  }
  return site
}

/** For a read that does without a failed unit, but must not hide that the user is logged out. */
export function throwIfSessionLost({ failures }: SiteAnswers<unknown, unknown>) {
  const refusal = [...failures.values()].find(isSessionLost)
  if (refusal) throw refusal
}
