import { LOOPBACK, listen } from './http/listen'
import type { Pages } from './http/pages'
import { type Neighbours, startNeighbours } from './neighbours/startNeighbours'
import { findDevice, layOutDevices } from './plant/layOutDevices'
import type { AlarmRecord, SiteRecord, UnitRecord } from './records'
import { serveUnit } from './serveUnit'
import { USERS } from './sites/users'
import { catchUp, restart, type Site, type Unit } from './state'
import { clearAlarm, raiseAlarm } from './topics/alarms'
import { issueCertificate } from './topics/certificates'
import { databaseOf } from './topics/database'
import { type LogEvent, writeLog } from './topics/diagnostics'
import { edfFilesOf } from './topics/edfUpdates'
import { filesOf } from './topics/files'
import { type LoggedRange, loggedValues, planQuery, type QueryCourse } from './topics/history'
import { auditTrailOf } from './topics/menus/auditTrail'
import { type RowPlace, rowForTest } from './topics/menus/rowForTest'
import { shownSettings } from './topics/wizards/controllerSettings'
import { controllersOf } from './topics/wizards/network'
import { scanned } from './topics/wizards/scans'
import { planHold, type Trouble, type TroubleScope } from './trouble'
import { backupVersionsOf, versionsOf } from './updates/versions'
import { commandName } from './wire/answerCommand'

export interface SiteOptions {
  /** The first unit's wished port; the other units and the neighbours follow. Default: free ones. */
  firstPort?: number
  /** Pages for every unit to serve itself, in embedded mode. */
  pages?: Pages
}

export interface RunningSite extends Neighbours {
  /** Typed as a pair so that tests of two units need no guard; a lone unit has no second. */
  units: [RunningUnit, RunningUnit, ...RunningUnit[]]
  /** Moves the units' clock on: sessions expire, restarts end, a live plant catches up. */
  advanceClock(milliseconds: number): void
}

export type RunningUnit = Awaited<ReturnType<typeof startUnit>>

export async function startSite(
  original: SiteRecord,
  { firstPort, pages }: SiteOptions = {},
): Promise<RunningSite> {
  // A copy, since commands change it.
  const record = structuredClone({ users: Object.values(USERS), ...original })
  let clockOffset = 0
  const site: Site = {
    record,
    units: [],
    startedAt: Date.now(),
    now: () => Date.now() + clockOffset,
  }
  site.units = record.units.map((unit, address) => createUnit(site, unit, address))

  const portAt = (place: number) => firstPort && firstPort + place
  const embedded = pages && { ...pages, settings: { IS_EMBEDDED: 'true', ...pages.settings } }
  const units = await Promise.all(
    site.units.map((unit) => startUnit(unit, portAt(unit.address), embedded)),
  )
  const neighbours = await startNeighbours(site, portAt(units.length))

  return {
    ...neighbours,
    units: units as RunningSite['units'],
    advanceClock(milliseconds) {
      clockOffset += milliseconds
      site.units.forEach(catchUp)
    },
    async stop() {
      await Promise.all([...units, neighbours].map((server) => server.stop()))
    },
  }
}

function createUnit(site: Site, record: UnitRecord, address: number): Unit {
  return {
    site,
    record,
    address,
    port: 0,
    users: record.users ?? site.record.users ?? [],
    devices: layOutDevices(record, address, site.record.seed ?? 1),
    sessions: new Map(),
    log: [],
    troubles: [],
    restarts: 0,
    awayUntil: 0,
    lineDownUntil: 0,
    dropConnections: () => {},
  }
}

async function startUnit(unit: Unit, wishedPort?: number, pages?: Pages) {
  const start = (port?: number) =>
    listen((request, response) => serveUnit(unit, request, response, pages), port)
  let listener = await start(wishedPort)
  unit.port = listener.port
  unit.dropConnections = () => listener.dropConnections()

  return {
    ...addressesOf(unit),
    /** Change it, and the unit answers accordingly; only its lists and files are read once. */
    record: unit.record,
    /** Every command that arrived, oldest first. */
    log: unit.log,
    /** The logged commands of one action or `sw_upgrade_cmd`. */
    commands: (name: string) =>
      unit.log.filter((command) => [command.action, commandName(command)].includes(name)),
    /** By token. Clear it to end them all. */
    sessions: unit.sessions,
    /** By area and name, uploads included. */
    files: filesOf(unit),
    database: () => databaseOf(unit).content,
    versions: () => versionsOf(unit),
    /** What a rollback would restore. */
    backupVersions: () => ({ ...backupVersionsOf(unit) }),
    edfFiles: () => edfFilesOf(unit),
    /** Into the diagnostic log, which stays as long as it was. */
    writeLog: (event: LogEvent) => writeLog(unit, event),
    /** A PEM text that fits the unit's key. */
    issueCertificate: () => issueCertificate(unit),
    /** The record of a device, to change: `device('Dairy 1').value = 9.5`. */
    device: (name: string) => findDevice(unit.devices, name).record,
    /** A row of a menu, to read back or change: `row('20085-0', 'City').value = 'Leeds'`. */
    row: (listId: string, name: string, place?: RowPlace) => rowForTest(unit, listId, name, place),
    /** The devices of a scan as a client gets them, without a command in the log. */
    scan: (kind: 'refrigeration' | 'hvac' = 'refrigeration') =>
      scanned(unit, kind).map(({ attributes }) => attributes),
    /** A controller's parameters, alarms and logged points, as the copy wizard shows them. */
    settings: (name: string) => shownSettings(unit, findDevice(controllersOf(unit), name)),
    restarts: () => unit.restarts,
    /** Oldest first. */
    auditTrail: () => auditTrailOf(unit).map(({ user, info }) => `${user}: ${info}`),
    /** The samples of a logged point, with their `min`, `max` and `avg`. */
    logged: (point: string, range: LoggedRange) => loggedValues(unit, point, range),
    /** How the next history or HACCP query goes; several plans wait in line. */
    planQuery: (course: QueryCourse) => planQuery(unit, course),
    /** Gives the alarm's reference. */
    raiseAlarm: (alarm: AlarmRecord) => raiseAlarm(unit, alarm),
    clearAlarm: (ref: number) => clearAlarm(unit, ref),
    trouble(trouble: Trouble, scope: TroubleScope = {}) {
      unit.troubles.push({ trouble, ...scope })
    },
    /** Keeps these commands waiting until the function that it gives is called. */
    hold: (scope: TroubleScope) => planHold(unit.troubles, scope),
    /** Drops sessions and connections, and stays away so long; `Infinity` until `recover()`. */
    restart(awayTime?: number) {
      restart(unit, awayTime)
      unit.dropConnections()
    },
    /** Takes another port, or the wished one, which the units' tables name from then on. */
    async move(wishedPort?: number) {
      const former = listener
      listener = await start(wishedPort)
      unit.port = listener.port
      Object.assign(this, addressesOf(unit))
      await former.stop()
    },
    /** Ends all planned trouble and any restart. */
    recover() {
      unit.troubles.length = 0
      unit.awayUntil = 0
      unit.lineDownUntil = 0
    },
    stop: () => listener.stop(),
  }
}

function addressesOf({ port, site }: Unit) {
  const host = `${LOOPBACK}:${port}`
  const baseUrl = `${site.record.protocol ?? 'https:'}//${host}`
  return {
    port,
    /** What a user types to log in. */
    host,
    baseUrl,
    /** Where commands go. */
    url: `${baseUrl}/xml.cgi`,
  }
}
