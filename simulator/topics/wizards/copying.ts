// The copy wizard runs in the unit: a client only reads its lists and writes their lines.
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import type { Device } from '../../plant/layOutDevices'
import { later, perUnit, type Unit } from '../../state'
import { Refusal, reply, required, type Topic } from '../../wire/command'
import { refuse } from '../menus/kinds'
import { action, all, label, paged, type Row, select } from '../menus/rows'
import { type Subject, TABLE_NAMED } from '../menus/tables'
import {
  alarmsOf,
  applySettings,
  LEVELS,
  parametersOf,
  pointsOf,
  shown,
  valuesOf,
} from './controllerSettings'
import { controllerAt, controllersOf, requireOnline } from './network'
import { durationsOf } from './records'
import { addWizard, blankRows, tickAllRows, tickRow } from './wizardRows'

/**
 * The state of one pass through the wizard. It is replaced as a whole when the wizard starts over
 * or a source is chosen, so ticks and statuses cannot carry over from one source to another.
 */
interface Run {
  source?: Device
  /**
   * The site time at which reading the source is finished, which lies ahead while it is still
   * being read.
   */
  loadedAt: number
  /** What is to be copied, each by the name of its first row. */
  ticked: Set<string>
  /**
   * A tick stays here when its controller goes offline; tickedTargets leaves such a controller out
   * for as long as that lasts.
   */
  targets: Set<Device>
  /** Once the copy has started: by target, the status that it ended in. */
  done?: Map<Device, string>
}

/** What one tick stands for: a parameter, an alarm with its action, a point with its HACCP flag. */
interface Choice {
  text: string
  /**
   * At least one row, because the first one's name is the key of the tick.
   */
  rows: [Row, ...Row[]]
}

const EXIT = '200'
const BROWSE_PNUM = 4333
const PAIRS_ON_A_PAGE = 8
const MOST_PAGES = 20
const PARAMETERS_ON_A_PAGE = 20

const freshRun = (): Run => ({ loadedAt: 0, ticked: new Set(), targets: new Set() })
const wizardOf = perUnit(() => ({ run: freshRun() }))
/**
 * Looks the run up afresh each time, since a reference held across a restart would point to the
 * old one.
 */
const runOf = (unit: Unit) => wizardOf(unit).run

export const copying: Topic = {
  [XmlAction.BD_COMMANDS]: (unit, command) => {
    if (required(command, 'index') !== EXIT)
      throw new Refusal(XmlErrorCode.INVALID_INDEX, 'Invalid index')
    startAfresh(unit)
    return reply()
  },
}

// The place in this array is the index by which a client addresses a list: 1 is the source and 10
// the copy. Inserting or moving an entry renumbers those after it.
addWizard(TABLE_NAMED.wiz_copy, [
  {
    label: 'Introduction',
    onRead: startAfresh,
    rows: [label('Copy the settings of one controller to others')],
  },
  {
    label: 'Source',
    rows: sourceRows,
    fields: (unit) => ({ is_rz2: runOf(unit).source?.record.isRZ2 ? 1 : 0 }),
  },
  {
    label: 'Settings',
    groups: (subject) => Object.keys(addressedParameters(subject)),
    rows: (subject) =>
      Object.values(addressedParameters(subject)).flatMap((rows, group) => all({ group }, rows)),
  },
  { label: 'Source alarms', rows: ofSource(alarmRows) },
  { label: 'Source graph', rows: ofSource(pointRows) },
  { label: 'Files', rows: ofSource(fileRows) },
  { label: 'Parameters', rows: ofSource(parameterTickRows) },
  { label: 'Alarms', rows: ofSource((unit, source) => pairTickRows(unit, alarmChoices(source))) },
  { label: 'Graph', rows: ofSource((unit, source) => pairTickRows(unit, pointChoices(source))) },
  { label: 'Devices', onRead: forgetFinishedCopy, rows: ofSource(targetRows) },
  { label: 'Copy', rows: ofSource(progressRows) },
])

/** The unit reads the source controller anew, which takes a while. */
export function reloadSource(unit: Unit) {
  runOf(unit).loadedAt = unit.site.now() + durationsOf(unit).loadSource
}

function startAfresh(unit: Unit) {
  // Timers of a copy already started are not cancelled. They keep writing their statuses to the
  // old run's map, where the new run does not see them.
  wizardOf(unit).run = freshRun()
}

/**
 * The source is looked up when the list is read, not when the wizard is registered, and without
 * one the list is empty.
 */
function ofSource(rows: (unit: Unit, source: Device) => Row[]) {
  return ({ unit }: Subject) => {
    const { source } = runOf(unit)
    return source ? rows(unit, source) : []
  }
}

/**
 * Counts from 1, so that 0 can stand for no source and match the "None" option.
 */
function indexOfSource(unit: Unit) {
  const { source } = runOf(unit)
  return source ? controllersOf(unit).indexOf(source) + 1 : 0
}

/** Clients tell from the number of these rows whether the source has been read. */
function sourceRows({ unit }: Subject): Row[] {
  const options = [
    'None',
    ...controllersOf(unit).map(
      ({ fields, record, model }) => `${fields.node} ${record.name} ${model.modelname}`,
    ),
  ]
  const value = indexOfSource(unit)
  const rows = [
    label('Select the controller to copy from'),
    select('Source controller', options, { value, onWrite: (bpidx) => chooseSource(unit, bpidx) }),
  ]
  // The list has two rows without a source, three while it is read and four afterwards.
  if (value === 0) return rows
  if (unit.site.now() < runOf(unit).loadedAt) return [...rows, label('Reading the controller')]
  return [
    ...rows,
    label('The controller has been read'),
    select('Load settings from a file', options, {
      value,
      pnum: BROWSE_PNUM,
      bnum: value,
      onWrite: refuse,
    }),
  ]
}

function chooseSource(unit: Unit, bpidx: number) {
  // Index 0 is "None". An offline controller is refused before the run is replaced, so the former
  // choice and its ticks survive.
  const source = bpidx ? requireOnline(controllerAt(unit, bpidx)) : undefined
  const names = source ? choicesOf(unit, source).map(keyOf) : []
  // Starts with everything ticked, so a user takes away what should not be copied.
  wizardOf(unit).run = { ...freshRun(), source, ticked: new Set(names) }
  // Has to follow the new run, because the loading time is stored in it.
  reloadSource(unit)
}

/** Here `bpidx` counts from 0. */
function addressedParameters({ unit, bpidx }: Subject) {
  // The index is tested before it is converted, so the text "0" counts as given and means the
  // first controller. Without an index the source is meant.
  const controller = bpidx ? controllerAt(unit, Number(bpidx) + 1) : runOf(unit).source
  return controller ? parametersOf(unit, controller) : {}
}

function alarmRows(_: Unit, source: Device): Row[] {
  const alarms = alarmsOf(source)
  const forAll = (name: string, levelOf: (alarm: (typeof alarms)[number]) => number) =>
    action(name, {
      token: '0|',
      onWrite() {
        for (const alarm of alarms) alarm.level.onWrite?.(levelOf(alarm))
      },
    })
  // Only the shown name changes to "Action". The row's onWrite still stores under the full name,
  // such as "Fan fault action".
  const pairs = alarms.map((alarm) => [
    alarm.level,
    { ...alarm.action, name: 'Action', token: '6|{Action}', ind: 1 },
  ])
  // Enabling leaves an alarm that is on at its level, and gives one that is off its delivered
  // level. "Clock not set" is delivered at 0, so it falls through to "Normal".
  return [
    forAll(
      'Enable all alarms',
      ({ level, deliveredLevel }) => level.value || deliveredLevel || LEVELS.indexOf('Normal'),
    ),
    forAll('Disable all alarms', () => 0),
    ...paged(pairs, PAIRS_ON_A_PAGE),
  ]
}

function pointRows(_: Unit, source: Device): Row[] {
  // As with the alarms, the shorter name is for display, and writes still go to the point's own
  // HACCP setting.
  const pairs = pointsOf(source).map(({ interval, haccp }) => [
    interval,
    { ...haccp, name: 'HACCP', ind: 1 },
  ])
  return paged(pairs, PAIRS_ON_A_PAGE)
}

function fileRows(unit: Unit, { record }: Device): Row[] {
  return [
    label('Save the settings to a file'),
    label('Controller', record.name, { bnum: indexOfSource(unit) }),
  ]
}

/**
 * One set holds the ticks of parameters, alarms and points together, so these names have to differ
 * across all three.
 */
function keyOf({ rows: [first] }: Choice) {
  return first.name
}

function choicesOf(unit: Unit, source: Device) {
  return [...parameterChoices(unit, source), ...alarmChoices(source), ...pointChoices(source)]
}

function parameterChoices(unit: Unit, source: Device): Choice[] {
  return Object.values(parametersOf(unit, source))
    .flat()
    .map((row) => ({ text: row.name, rows: [row] }))
}

/**
 * The text shows the present level and action, but the tick hangs on the name alone, so changing a
 * level does not lose it.
 */
function alarmChoices(source: Device): Choice[] {
  return alarmsOf(source).map(({ level, action }) => ({
    text: `${level.name} ${shown(level)} ${action.value}`,
    rows: [level, action],
  }))
}

function pointChoices(source: Device): Choice[] {
  return pointsOf(source).map(({ name, interval, haccp }) => ({
    text: `${name}     ${shown(interval)}`,
    rows: [interval, haccp],
  }))
}

function parameterTickRows(unit: Unit, source: Device) {
  const choices = parameterChoices(unit, source)
  // Pages hold 20 lines until that would take more than 20 pages: 45 parameters stay at 20, and
  // 1000 raise it to 50.
  const onAPage = Math.max(PARAMETERS_ON_A_PAGE, Math.ceil(choices.length / MOST_PAGES))
  const { head, ticks } = tickRows(unit, choices)
  const { parameterHeading } = source.record
  // The heading is put among the ticks before paging, so it takes up a line of the first page.
  const lines = parameterHeading ? [label(parameterHeading), ...ticks] : ticks
  return [...head, ...blankRows(2), ...paged(lines, onAPage)]
}

function pairTickRows(unit: Unit, choices: Choice[]) {
  const { head, ticks } = tickRows(unit, choices)
  // The head is marked for every page and kept out of the paging, so each page still has room for
  // eight ticks.
  return [...all({ page: 'every' }, [...head, ...blankRows(3)]), ...paged(ticks, PAIRS_ON_A_PAGE)]
}

function tickRows(unit: Unit, choices: Choice[]) {
  const { ticked } = runOf(unit)
  return {
    head: tickAllRows(choices.map(keyOf), ticked),
    ticks: choices.map((choice) => tickRow(choice.text, keyOf(choice), ticked)),
  }
}

/**
 * Worked out anew at each call, so a controller that goes offline drops out of the lists and of a
 * running copy's count at once.
 */
function possibleTargets(unit: Unit, source: Device) {
  return controllersOf(unit).filter(
    (other) => other !== source && other.model === source.model && !other.record.offline,
  )
}

function targetName({ record, model, fields }: Device) {
  return `${record.name} ${model.modelname} ${fields.node}`
}

function targetRows(unit: Unit, source: Device): Row[] {
  const { targets } = runOf(unit)
  const possible = possibleTargets(unit, source)
  const controllers = controllersOf(unit)
  // Its numbers stay a controller's own when one before it goes offline and leaves the list.
  const numbers = (target: Device) => ({ pnum: 5000, bnum: controllers.indexOf(target) + 1 })
  return [
    ...tickAllRows(possible, targets),
    ...blankRows(1),
    ...paged(
      possible.map((target) => tickRow(targetName(target), target, targets, numbers(target))),
      targetsOnAPage(unit),
    ),
  ]
}

function targetsOnAPage({ record }: Unit) {
  // Without a set limit all targets go on one page.
  return record.targetsOnAPage ?? Number.POSITIVE_INFINITY
}

/**
 * The order is that of the unit's controllers, not the order of ticking, and it decides who is
 * copied to first.
 */
function tickedTargets(unit: Unit, source: Device) {
  return possibleTargets(unit, source).filter((target) => runOf(unit).targets.has(target))
}

function progressRows(unit: Unit, source: Device): Row[] {
  // "Copy" stands both before the start and while a target waits for its turn.
  const status = (target: Device) => runOf(unit).done?.get(target) ?? 'Copy'
  return [
    ...blankRows(1),
    action('Start copy', { onWrite: () => startCopy(unit, source) }),
    ...paged(
      tickedTargets(unit, source).map((target) => label(targetName(target), status(target))),
      targetsOnAPage(unit),
    ),
  ]
}

function isCopying(unit: Unit) {
  const { source, done } = runOf(unit)
  // A copy runs while a ticked target that is still possible has no status. One that went offline
  // is not waited for, and with no targets nothing is running.
  return source && done && tickedTargets(unit, source).some((target) => !done.has(target))
}

function startCopy(unit: Unit, source: Device) {
  if (isCopying(unit)) throw new Refusal(XmlErrorCode.CONFIG_BUSY, 'Copy in progress')
  const run = runOf(unit)
  const chosen = choicesOf(unit, source).filter((choice) => run.ticked.has(keyOf(choice)))
  // The values are taken at the start, so later changes to the source or to the ticks do not reach
  // targets still waiting.
  const values = valuesOf(chosen.flatMap(({ rows }) => rows))
  const { copyTarget } = durationsOf(unit)
  // The timers below hold on to this map itself, so they do not depend on which run is current
  // when they fire.
  const done = new Map<Device, string>()
  run.done = done
  for (const [place, target] of tickedTargets(unit, source).entries()) {
    // With 2000 ms per target the first is done after 2 seconds and the second after 4. Each has
    // its own timer, so one that fails or is skipped does not delay the next.
    later(unit, (place + 1) * copyTarget, () => {
      // Offline targets are left before any write, because writing a setting to one would be
      // refused.
      if (target.record.offline) return
      const failure = unit.record.copyFailures?.[target.record.name]
      if (!failure) applySettings(unit, target, values)
      // Shows the time for one target, not the time since the start: 2000 ms become
      // "1970-01-01T00:00:02.000Z", of which the minutes and seconds "00:02" are cut out.
      done.set(target, failure ?? `Done ${new Date(copyTarget).toISOString().slice(14, 19)}`)
    })
  }
}

/**
 * Runs when the device list is read. A finished copy loses its statuses there, so the targets show
 * "Copy" again, while a running one keeps them and still blocks a second start.
 */
function forgetFinishedCopy(unit: Unit) {
  if (!isCopying(unit)) runOf(unit).done = undefined
}
