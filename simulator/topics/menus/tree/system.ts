/*
 * Adds the general entries of the top menu 20091 and the store list of 20085. Store settings are
 * written to the site's or the unit's record as soon as a row is changed. A security level is
 * instead held back per unit until it is applied, which also ends the sessions of that unit.
 */
import type { SecurityLevel } from '../../../records'
import { perUnit } from '../../../state'
import { identityOf } from '../../units'
import { Access, action, select, text } from '../rows'
import { addMenus, type Subject } from '../tables'

/**
 * In the order of the Session control choices, since the choice is turned into a level by its
 * index: Strict is choice 2 and so 'enforcing'.
 */
const SECURITY_LEVELS: SecurityLevel[] = ['compatible', 'migration', 'enforcing']

/**
 * Kept per unit, outside the record, so a choice on one unit neither takes effect early nor shows
 * up on another.
 */
const pendingOf = perUnit<{ level?: SecurityLevel }>(() => ({}))

addMenus({
  20091: {
    0: { label: 'Quick setup' },
    2: { label: 'System', opens: 20085 },
    3: {
      label: 'Remote interface',
      rows: [select('Remote user interface', ['QyW', 'QyB5'], { token: '4|{Select_Remote_UI}' })],
    },
    4: { label: 'Security', rows: securityRows },
  },
  20085: { 0: { label: 'Store', rows: storeRows } },
})

function storeRows({ unit }: Subject) {
  const { record, site } = unit
  const { store_name, street, city, dateformat } = identityOf(unit)
  // Makes a writer for one named field. It stores text whatever it is given, so date format 2 is
  // kept as '2', and it replaces `fields` with a copy rather than changing the object in place.
  const intoField = (name: string) => (value: string | number) => {
    record.fields = { ...record.fields, [name]: String(value) }
  }
  return [
    text('Store name', store_name, {
      // The store name belongs to the whole site, unlike the unit name further down.
      onWrite: (storeName) => Object.assign(site.record, { storeName }),
    }),
    text('Street', street, { onWrite: intoField('street') }),
    text('City', city, { onWrite: intoField('city') }),
    text('Phone', '01632 960214', { length: 20, authtype: Access.OPERATE }),
    text('Region 1', 'North'),
    text('Region 2'),
    text('Unit Name', record.name, { onWrite: (name) => Object.assign(record, { name }) }),
    select('Report language', ['English', 'German', 'French', 'Spanish'], { optionsBy: 'iti' }),
    select('Date format', ['MM/DD/YY', 'MM/DD/YYYY', 'DD/MM/YY', 'DD/MM/YYYY'], {
      value: Number(dateformat),
      onWrite: intoField('dateformat'),
    }),
    // Older clients know it only by its place, `li` 9.
    select('Home screen', ['Dashboard', 'Equipment', 'Graphic view', 'Alarms'], {
      token: '4|{Home_Screen}',
      value: record.homeScreen ?? 0,
      onWrite: (homeScreen) => Object.assign(record, { homeScreen }),
    }),
  ]
}

/** A chosen level only counts once the first row has been pressed. */
function securityRows({ unit }: Subject) {
  const { record } = unit
  const pending = pendingOf(unit)
  // A unit without a recorded level has no security rows at all.
  if (!record.security) return []
  // Fixed when the rows are built, so a level chosen afterwards is applied only by a press on rows
  // built after that choice.
  const level = pending.level ?? record.security
  return [
    action('Press to apply changes', {
      token: '1|{Apply_Changes}',
      ef: 100411,
      pnum: 5120,
      authtype: Access.CONFIGURE + Access.CONFIRM,
      onWrite() {
        record.security = level
        record.asksForSecurityLevel = false
        pending.level = undefined
        // Sessions opened under the earlier level do not outlive the change.
        unit.sessions.clear()
      },
    }),
    select('Session control', ['Backward compatible', 'Permissive', 'Strict'], {
      token: '4|{Security_Enf_Level}',
      ef: 100412,
      pnum: 9861,
      value: SECURITY_LEVELS.indexOf(level),
      onWrite: (choice) => Object.assign(pending, { level: SECURITY_LEVELS[choice] }),
    }),
  ]
}
