/*
 * Lets a client list, add, set up and delete a unit's calculations, all held in one state per
 * unit. A row of the list carries the calculation's id as its `bnum`; the opened table gets it
 * back as `parent`, and `ofCalculation` looks the calculation up by it. The inputs pass the same
 * id one table further down. Rows are made anew for each command, so a change to the state shows
 * in the next reply.
 */
import { perUnit } from '../../../state'
import { action, float, label, type Row, select, subView, text } from '../rows'
import { addMenus, type Subject } from '../tables'

interface Calculation {
  /** Never given out twice, so that a stale row cannot name another calculation. */
  id: number
  description: string
}

const CALCULATION_TABLE = 20082
const INPUT_TABLE = 20086

/**
 * By id. Calculations added later, from id 3 on, have no entry and show '---'.
 */
const RESULTS: Record<number, string> = { 1: '3.4', 2: 'Off' }

export const calculationsOf = perUnit(() => ({
  list: [
    { id: 1, description: 'Average case temp' },
    { id: 2, description: 'Any door open' },
  ],
  lastId: 2,
}))

addMenus({
  20081: { 5: { label: 'Calculations', rows: listRows } },
  20105: {
    1: {
      label: 'Calculations',
      readOnly: true,
      rows: statusRows,
    },
  },
  [CALCULATION_TABLE]: {
    0: { label: 'Setup', rows: ofCalculation(setupRows) },
    1: {
      label: 'Inputs',
      rows: ofCalculation(({ id }) => [
        action('Reset result', { ef: 100303 }),
        select('Function', ['Average', 'Minimum', 'Maximum', 'Any', 'All']),
        subView('Input 1', 'Scaling', INPUT_TABLE, { bnum: id, fields: { cpi: id } }),
      ]),
    },
  },
  [INPUT_TABLE]: {
    0: { label: 'Input', rows: ofCalculation(() => [float('Factor', 1), float('Offset', 0)]) },
  },
})

function listRows({ unit }: Subject) {
  const state = calculationsOf(unit)
  return [
    action('New Calc', {
      ef: 100301,
      onWrite() {
        // Counts on from the last id and not from the length of the list: with 2 deleted, the next
        // is still 3. Values are kept by parent id, so a new calculation cannot inherit those of a
        // deleted one.
        state.lastId += 1
        state.list.push({ id: state.lastId, description: `Calculation ${state.lastId}` })
      },
    }),
    label('Point Description'),
    ...state.list.map((each) =>
      subView(nameOf(each), each.description, CALCULATION_TABLE, {
        pnum: 5300,
        bnum: each.id,
        fields: { cpi: each.id },
      }),
    ),
  ]
}

/** A table in plain rows: three blanks part the columns of a name. */
function statusRows({ unit }: Subject) {
  const line = (...columns: string[]) => columns.join('   ')
  return [
    label(line('Point', 'Description', 'Value')),
    ...calculationsOf(unit).list.flatMap((each) => {
      const value = RESULTS[each.id] ?? '---'
      return [
        label(line(nameOf(each), each.description, value)),
        label(line('Input 1', 'Scaling', value), '', { ind: 1 }),
      ]
    }),
  ]
}

function setupRows(calculation: Calculation, { unit }: Subject) {
  const { list } = calculationsOf(unit)
  return [
    action('Delete calculation', {
      ef: 100302,
      // Changes the shared array in place, as the other rows read that same array.
      onWrite: () => list.splice(list.indexOf(calculation), 1),
    }),
    text('Description', calculation.description, {
      // Written into the calculation itself, so that the list and the status table show the new
      // text too.
      onWrite: (description) => Object.assign(calculation, { description }),
    }),
    select('Units', ['Temperature', 'Pressure', 'Percent', 'On/off']),
  ]
}

/** A deleted calculation has no rows. */
function ofCalculation(rows: (calculation: Calculation, subject: Subject) => Row[]) {
  return (subject: Subject) => {
    // Without a parent no id matches, and the list comes out empty.
    const calculation = calculationsOf(subject.unit).list.find(({ id }) => id === subject.parent)
    return calculation ? rows(calculation, subject) : []
  }
}

function nameOf({ id }: Calculation) {
  return `Calc ${id}`
}
