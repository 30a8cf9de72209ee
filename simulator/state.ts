import type { Device } from './plant/layOutDevices'
import type { SiteRecord, UnitRecord, UserRecord } from './records'
import type { PlannedTrouble } from './trouble'
import type { LoggedCommand } from './wire/command'

export interface Site {
  record: SiteRecord
  units: Unit[]
  startedAt: number
  /** The cloud proxy no longer takes the token that it has handed out. */
  hasTokenExpired?: boolean
  now(): number
}

/** What all topics know of a unit. What only one needs, it keeps to itself with `perUnit`. */
export interface Unit {
  site: Site
  record: UnitRecord
  address: number
  port: number
  users: UserRecord[]
  devices: Device[]
  sessions: Map<string, { user: UserRecord; lastUsedAt: number }>
  log: LoggedCommand[]
  troubles: PlannedTrouble[]
  restarts: number
  awayUntil: number
  /** Till then nothing gets through between it and the browser. */
  lineDownUntil: number
  dropConnections(): void
}

/** State of one topic, made for each unit when it is first asked for. */
export function perUnit<State>(create: (unit: Unit) => State): (unit: Unit) => State {
  const states = new WeakMap<Unit, State>()
  return (unit) => {
    const state = states.get(unit) ?? create(unit)
    states.set(unit, state)
    return state
  }
}

const agendaOf = perUnit(() => new Set<{ at: number; happen(): void }>())

/** No timer runs: it happens with the first `catchUp` after its time. */
export function later(unit: Unit, delay: number, happen: () => void) {
  agendaOf(unit).add({ at: unit.site.now() + delay, happen })
}

export function catchUp(unit: Unit) {
  const agenda = agendaOf(unit)
  const due = [...agenda].filter(({ at }) => at <= unit.site.now())
  for (const event of due.sort((one, other) => one.at - other.at)) {
    agenda.delete(event)
    event.happen()
  }
}

/** What the unit's own clock shows at a moment of the site. */
export function unitClock(unit: Unit, time = unit.site.now()) {
  return time + (unit.record.clockAhead ?? 0)
}

export function restart(unit: Unit, awayTime = unit.record.restartTime ?? 3000) {
  unit.restarts += 1
  unit.sessions.clear()
  unit.awayUntil = unit.site.now() + awayTime
}

export function isAway(unit: Unit) {
  catchUp(unit)
  return unit.site.now() < unit.awayUntil
}

/** Of the browser's line: the unit goes on. */
export function dropLine(unit: Unit, milliseconds: number) {
  unit.lineDownUntil = unit.site.now() + milliseconds
  unit.dropConnections()
}

export function isOutOfReach(unit: Unit) {
  return isAway(unit) || unit.site.now() < unit.lineDownUntil
}
