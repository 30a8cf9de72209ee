// Device descriptions written out by hand, so that no test takes the program's word for the format.

export const crLf = (text: string) => text.replaceAll('\n', '\r\n')

export const METER = crLf(`<EDF_FILE_VERSION> 10
<EDF_FILE_LAYOUT_TYPE> 3

<BASE_DESCRIPTION_START>

<BASICINFO_SECTION_START>
<MODEL> EM-3
<NAME> meter1
<BOARD_TYPE> 86
<VERSION> 2
<INFO> Three-phase meter
<CATEGORY> 16
<SUBCATEGORY> 0
<SER> 0
<BASICINFO_SECTION_END>

<GROUPTEXT_SECTION_START>
2
01,\t0| Parameters
02,\t1| Service
<GROUPTEXT_SECTION_END>

FPN  U  X  L scaling  CID   VID m 2          def          min          max gp exp RW name
<PARAMETER_SECTION_START>
3,3,1
001,\t0,\t0,\t1,\t0,\t0,\t1,\tB,\tB,\t0,\t-100,\t100,\t0,\t1,\tW| Relay| 0, \t0, \t1, \t5
002,\t9,\t6,\t0,\t0,\t0,\t100,\tG,\tF,\t0.0000001,\t-340000000000000000000000000000000000000,\t1.5,\t0,\t1,\tR| Power| 0, \t2, \t4, \t6
003,\t0,\t0,\t0,\t0,\t0,\t200,\tW,\tW,\t5,\t5,\t100,\t1,\t1,\tW| Status| 0, \t0, \t3, \t6
<PARAMETER_SECTION_END>

<ALARM_SECTION_START>
2
001,\t0,\t3,\t15,\t1,\t0|Above 70 °C
002,\t0,\t1,\t0,\t0,\t0|Relay
<ALARM_SECTION_END>

<DYN_LIST_START>
1
01,e,Switch,2,Off,0,On,1
<DYN_LIST_END>

<DEVICE_SPECIFIC_START>
<0810_TOTAL_POWER_1> 2\x20
<DEVICE_SPECIFIC_END>

<BASE_DESCRIPTION_END>

<EDF_EOF> ------------
`)

/** In the Files page's dialect. Its last parameter is as the add button leaves it. */
export const PUMP = crLf(`<EDF_FILE_VERSION> 1
<EDF_FILE_LAYOUT_TYPE> 3

<BASE_DESCRIPTION_START>

<BASICINFO_SECTION_START>
<MODEL> P-1
<NAME> pump
<CATEGORY> 1
<SUBCATEGORY> 0
<BOARD_TYPE> 86
<VERSION> 1
<INFO> Brine pump
<DEVICE_GROUP> 2
<BASICINFO_SECTION_END>

<GROUPTEXT_SECTION_START>
16
01,    0|Alarms
02,    0|Writable Parameters
03,    0|Read only Parameters
${numbered(13, (n) => `${String(n + 3).padStart(2, '0')},    1|Not used`)}
<GROUPTEXT_SECTION_END>

<XMLNAME_SECTION_START>
0
<XMLNAME_SECTION_END>

<PARAMETER_SECTION_START>
2,2,1
001,\t24,\t6,\t0,\t0,\t40,\t40,\tF,\tF,\t0,\t-100,\t0,\t1,\t0,\tW| Speed| 7, \t7, \t3, \t6
002,\t0,\t0,\t0,\t0,\t0,\t0,\tX,\tX,\t0,\t-100,\t100,\t1,\t0,\tW| | 0, \t0, \t0, \t6
<PARAMETER_SECTION_END>

<ALARM_SECTION_START>
1
001,\t0,\t41,\t4,\t9,\t1| Dry run
<ALARM_SECTION_END>

<DYN_LIST_START>
0
<DYN_LIST_END>

<DEVICE_SPECIFIC_START>
<DEVICE_SPECIFIC_END>

<BASE_DESCRIPTION_END>

<EDF_EOF> ------------
`)

/** 16 groups of 50 parameters, 400 alarms on every second one, and 30 label lists. */
export function fullDescription() {
  const name = (n: number) => `Register number ${String(n).padStart(4, '0')}`
  const parameter = (n: number) =>
    `${n},4,0,${n % 31},0,0,${1000 + n},W,W,0,0,1000,${(n - 1) % 16},1,W| ${name(n)}| 0,0,3,6`
  return crLf(`<EDF_FILE_LAYOUT_TYPE> 3
<GROUPTEXT_SECTION_START>
16
${numbered(16, (n) => `${n},0| Group ${n}`)}
<GROUPTEXT_SECTION_END>
<PARAMETER_SECTION_START>
800,800,1
${numbered(800, parameter)}
<PARAMETER_SECTION_END>
<ALARM_SECTION_START>
400
${numbered(400, (n) => `${n},0,${2 * n},${n % 16},0,0|Fault of ${name(2 * n)}`)}
<ALARM_SECTION_END>
<DYN_LIST_START>
30
${numbered(30, (n) => `${n},e,List ${n},2,Off,0,On,1`)}
<DYN_LIST_END>
`)
}

/** The rows of a section behind its count, each cut into trimmed fields. */
export function rowsOf(file: string | Buffer, section: string) {
  const body = String(file).split(`<${section}_START>`)[1]?.split(`<${section}_END>`)[0] ?? ''
  const [, ...rows] = body.trim().split('\r\n')
  return rows.map((row) => row.split(',').map((field) => field.trim()))
}

function numbered(count: number, line: (number: number) => string) {
  return Array.from({ length: count }, (_, position) => line(position + 1)).join('\n')
}
