/*
 * Answers the reading and writing of a suction group's staging pattern. Both commands find the
 * group by its `arg1` and take its pattern from `stagingOf`, which falls back on built-in figures
 * until the group's record has a pattern. A write replaces the steps and carries the compressors
 * over as they were. The menu row counts the steps from the same source, so it follows a write.
 */
import { ComboCode } from '@/unit/devices/enumerations'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import type { Device } from '../../plant/layOutDevices'
import type { StagingRecord } from '../../records'
import type { Unit } from '../../state'
import { type Command, Refusal, reply, required, type Topic } from '../../wire/command'
import { childrenNamed, element } from '../../wire/xml'
import { recordChange } from './auditTrail'
import { requireAccess } from './commands'
import { numberIn, refuse } from './kinds'
import { devicesOfCombo } from './lists'
import { Access, label } from './rows'

const MOST_STEPS = 80
const COMPRESSORS = [{ capacity: 20, unloaders: [25, 25] }, { capacity: 15 }, { capacity: 30 }]
const STEPS = [0, 1, 3, 7, 15, 23, 31]

export const staging: Topic = {
  [XmlAction.GET_PATTERNS]: (unit, command) => {
    const { compressors, steps } = stagingOf(addressedGroup(unit, command))
    return reply({ t_comp: compressors.length, t_step: steps.length }, [
      ...steps.map((step) => element(XmlTag.PATTERN, {}, step)),
      ...compressors.map(({ capacity, unloaders = [] }) => {
        const shares = unloaders.map((percent) => element('unld_pct', {}, percent))
        return element('comp', { capacity, t_unld: unloaders.length }, shares)
      }),
    ])
  },

  [XmlAction.WRITE_PATTERNS]: (unit, command, user) => {
    const group = addressedGroup(unit, command)
    requireAccess(user, Access.CONFIGURE)
    const { compressors } = stagingOf(group)
    // One bit for each compressor and one for each of its unloaders. The three built-in
    // compressors, one with two unloaders, make 3 + 2 = 5 bits, so the highest step is 2 ** 5 - 1
    // = 31.
    const bits = compressors.reduce((sum, { unloaders = [] }) => sum + 1 + unloaders.length, 0)
    const steps = childrenNamed(command, XmlTag.PATTERN).map(({ text }) =>
      numberIn({ max: 2 ** bits - 1 }, text),
    )
    // The count that the command states has to match the patterns it carries. This comes before
    // the record is touched, so a refused write leaves the old pattern in place.
    if (numberIn({ max: MOST_STEPS }, command.attributes.steps) !== steps.length) refuse()

    group.record.staging = { compressors, steps }
    recordChange(unit, user, [group.record.name, 'Staging pattern'], `${steps.length} steps`)
    return reply()
  },
}

/** Editable to a client, which knows it by its number; `write_list` cannot change it. */
export function stagingRow(group: Device) {
  const { length } = stagingOf(group).steps
  return label('Staging pattern', String(length), {
    token: '6|{Staging_pattern}',
    pnum: 1263,
    fields: { eda: 1, iVal: length },
  })
}

/** A unit's second group has not been given a pattern yet. */
function stagingOf({ record, fields }: Device): StagingRecord {
  // Only a missing record falls back: a pattern written with no steps stays empty.
  return record.staging ?? { compressors: COMPRESSORS, steps: fields.arg1 === '2' ? [] : STEPS }
}

function addressedGroup(unit: Unit, command: Command) {
  const arg1 = required(command, 'arg1')
  const groups = devicesOfCombo(unit, ComboCode.COMBO_SUCTION)
  const group = groups.find(({ fields }) => fields.arg1 === arg1)
  if (!group) throw new Refusal(XmlErrorCode.ADDRESS_NOT_FOUND, 'Address not found')
  return group
}
