/*
 * Lists a unit's users with their names, passwords and permissions, under a switch for strong
 * passwords. Changes go straight into the user records, once the checks on names and passwords
 * have passed.
 */
import type { UserRecord } from '../../../records'
import type { Unit } from '../../../state'
import { isTooWeak } from '../../../wire/access'
import { identityOf } from '../../units'
import { refuse } from '../kinds'
import { permissions, text, toggle } from '../rows'
import { addMenus, type Subject } from '../tables'

/** All 22 bits of a supervisor's mask, since a save writes only the bits that are listed. */
// biome-ignore format: a table reads best in few lines
const RIGHTS = {
  System: [
    'Software update', 'Database', 'Network', 'Certificates', 'Users', 'Alarm routing',
    'Configuration', 'Main switch', 'Daily operation', 'Acknowledge alarms', 'Clear alarms',
  ],
  Plant: [
    'Start defrost', 'Compressors', 'Condensers', 'Case cleaning', 'Lighting override',
    'HVAC override', 'Schedules', 'History', 'Energy', 'Calculations', 'Manual outputs',
  ],
}

/**
 * Compared as text, so 'G08.095.012' counts as older and 'G10' as newer. It must stand above
 * `addMenus`, which reads this constant while the module loads.
 */
const isNewer = (unit: Unit) => identityOf(unit).software >= 'G09'

// The same list sits at place 1 on newer units and at place 2 on older ones. The two conditions
// are opposites, so a unit shows exactly one of them.
addMenus({
  20085: {
    1: { label: 'Users', rows: listRows, isOn: isNewer },
    2: { label: 'Users', rows: listRows, isOn: (unit) => !isNewer(unit) },
  },
})

function listRows({ unit }: Subject) {
  const { record, users } = unit
  return [
    toggle('Require Strong Password', record.strongPasswords, {
      onWrite: (isOn) => Object.assign(record, { strongPasswords: isOn === 1 }),
    }),
    ...users.flatMap((user, place) => userRows(unit, user, place + 1)),
  ]
}

/**
 * `bnum` is the user's place counted from 1. The three rows have the same `pnum` for everyone, so
 * `bnum` is what tells one user's rows from another's.
 */
function userRows(unit: Unit, user: UserRecord, bnum: number) {
  return [
    text('User name', user.user, {
      pnum: 4901,
      bnum,
      onWrite(name) {
        // The user is left out of the comparison, so saving an unchanged name is not taken for a
        // duplicate.
        if (!name || unit.users.some((other) => other !== user && other.user === name)) refuse()
        user.user = name
      },
    }),
    text('Password', user.password, {
      pnum: 4902,
      bnum,
      ind: 1,
      onWrite(password) {
        if (!password || isTooWeak(unit, password)) refuse()
        user.password = password
      },
    }),
    permissions('Permissions', RIGHTS, {
      pnum: 4903,
      bnum,
      ind: 1,
      value: Number(user.authtype),
      // The record holds the mask as text, hence `Number` on the way out and `String` on the way
      // back.
      onWrite: (mask) => Object.assign(user, { authtype: String(mask) }),
    }),
  ]
}
