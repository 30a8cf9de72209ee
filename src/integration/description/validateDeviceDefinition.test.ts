/*
 * Checks which faults the validation finds in a form, and in which order it returns them. The
 * first test runs a table of small forms through `check` and compares the path and message of each
 * field error. The second builds one long parameter list for the findings that belong to no single
 * field. Messages are compared as translation keys, so the wording of a language plays no part.
 */
import { expect, test } from 'vitest'
import type { DeviceDefinitionForm, EdfParameter } from './edfDocument'
import { DeviceCategory } from './enumerations'
import { validateDeviceDefinition } from './validateDeviceDefinition'

type Form = Partial<DeviceDefinitionForm>

const chosen = <Value>(value: Value, label = '') => ({ value, label })
/**
 * Shows the values behind the key, so that a required file name reads "t3268(t76)" and a limit of
 * 20 reads "t3273(20)".
 */
const t = (key: string, values?: object) =>
  values ? `${key}(${Object.values(values).join(' ')})` : key
/**
 * The file name given here is valid and exactly 8 characters long, the most allowed, and a form
 * can override it. The category goes in as text, which the validation has to turn back into a
 * number.
 */
const check = (form: Form, category?: DeviceCategory) =>
  validateDeviceDefinition(
    { fileName: 'a-b_c.d1', ...form },
    category ? chosen(String(category)) : undefined,
    t,
  )

/** Every choice of it is a zero, or the first. */
const COIL: EdfParameter = {
  ...{ address: 1, description: 'Fan (A/B) & 1-2' },
  ...{ storageType: chosen(0), messageType: chosen(1), swapMode: chosen(0) },
}
const parameter = (changes: EdfParameter): Form => ({ parameters: [{ ...COIL, ...changes }] })
/**
 * The alarm points at COIL, which is one bit wide: bit 0 is accepted and bit 1 is not.
 */
const alarm = (name: string, bit = '0'): Form => ({
  parameters: [COIL],
  alarms: [{ name, parameterIdx: chosen('0'), bit: chosen(bit) }],
})
const labels = (list: string): Form => ({ dynlists: [{ name: 'Mode', list }] })
/**
 * Makes one parameter for each tag, so a repeated tag sits on different parameters.
 */
const tagged = (...tags: [number, string][]) =>
  tags.map((tag) => ({ ...COIL, deviceSpecificTags: [chosen(...tag)] }))

// A row that holds only a form expects no error at all. The accepted rows sit on the limits: the
// alarm name of 8 characters repeated 5 times is exactly 40 long, and a default of 200 equals its
// minimum.
test.each<[Form, ...errors: string[]]>([
  [{ fileName: '' }, 'fileName t3268(t76)'],
  [{ fileName: 'cold room' }, 'fileName t3272\nt3273(8)'],
  [
    { parameters: [{}], alarms: [{}], dynlists: [{}], groups: [{}] },
    'parameters[0].address t3268(t3274)',
    'parameters[0].description t3268(t76)',
    'parameters[0].storageType t3268(t3251)',
    'parameters[0].messageType t3268(t3256)',
    'parameters[0].swapMode t3268(t3258)',
    'alarms[0].parameterIdx t3268(t119)',
    'alarms[0].name t3268(t76)',
    'alarms[0].bit t3268(t944)',
    'dynlists[0].name t3268(t76)',
    'dynlists[0].list t3268(t3252)',
    'dynlists[0].list t3268(t77)',
    'groups[0].name t3268(t76)',
  ],
  [parameter({ address: 0 }), 'parameters[0].address t3268(t3274)'],
  [parameter({ description: 'Room_1' }), 'parameters[0].description t3272'],
  [parameter({ description: 'x'.repeat(21) }), 'parameters[0].description t3273(20)'],
  [parameter({ messageType: chosen(0) }), 'parameters[0].messageType t3268(t3256)'],
  [
    parameter({ address: '0x10', def: '1,000' }),
    'parameters[0].address t5250',
    'parameters[0].def t5250',
  ],
  [parameter({ min: 0, max: -5 }), 'parameters[0].max t3269'],
  [parameter({ def: 0, min: 1 }), 'parameters[0].def t3270'],
  [parameter({ def: 20, max: 10 }), 'parameters[0].def t3270'],
  [parameter({ def: 200, min: 200, max: '' })],
  [
    parameter({ storageType: chosen(3), messageType: chosen(2) }),
    'parameters[0].storageType t3271(U1 t3256)',
  ],
  [alarm('+5.5 °C_'.repeat(5))],
  [alarm('x'.repeat(41)), 'alarms[0].name t3273(40)'],
  [alarm('a > b'), 'alarms[0].name t3272'],
  [alarm('Door', '1'), 'alarms[0].bit t3268(t944)'],
  [labels('Off:0; On:1')],
  [labels('0:1; 1:0'), 'dynlists[0].list t3284'],
  [labels('Off:  '), 'dynlists[0].list t3272\nt3273(40)'],
  [labels('Low,fast:1'), 'dynlists[0].list t3272'],
  [labels('A:B:1'), 'dynlists[0].list t3272'],
  [labels('Off:0; On'), 'dynlists[0].list t3272'],
])('field errors (%#)', (form, ...expected) => {
  const { errors, summary } = check(form)
  // The order counts too, because the later of two errors for one field is the one to show.
  expect(errors.map(({ name, message }) => `${name} ${message}`)).toEqual(expected)
  expect(summary).toBe(expected.length > 0 ? 't3277' : undefined)
})

test('tags and groups are explained, and hold the file back by themselves', () => {
  const parameters = [
    ...tagged(
      [109, 'EVAP_CASE_STATUS1'],
      [0, 'MAIN_SWITCH'],
      [0, 'MAIN_SWITCH'],
      [0, 'MAIN_SWITCH'],
    ),
    ...tagged([109, 'EVAP_CASE_STATUS'], [105, 'EVAP_CASE_TEMP1'], [1, 'POLLING'], [1, 'POLLING']),
    ...Array(43).fill({ ...COIL, groupIndex: chosen('0') }),
    ...Array(50).fill({ ...COIL, groupIndex: chosen('1') }),
  ]
  // The first group is over the limit with 51 parameters: 43 that choose it and the 8 tagged ones,
  // which choose none and count towards it. The second has exactly 50 and passes. MAIN_SWITCH
  // occurs three times but is named once, and the repeated tag 1 is not named because it may be
  // carried by several.
  const groups = [{ name: 'First' }, { name: 'Second' }]

  expect(check({ parameters, groups }, DeviceCategory.Evaporation)).toEqual({
    errors: [],
    summary: 't3277',
    explanation: [
      "t3275('EVAP_CASE_DEFROST', 'EVAP_CASE_SETPOINT1', 'EVAP_CASE_DEFROST_OFF')",
      "t3300('MAIN_SWITCH',  'EVAP_CASE_STATUS')",
      't3276(First 50)',
    ].join('\n'),
  })
  expect(check({}, DeviceCategory.HVAC).explanation).toBe("t3275('MAIN_SWITCH')")
})
