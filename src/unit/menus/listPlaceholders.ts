const tabs = (table: number, first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, step) => `${table}-${first + step}`)

/** Pages, and the names with which their rows are known to begin. */
const PAGES: [menuIds: string[], names: string[]][] = [
  [
    [...tabs(20000, 0, 1), ...tabs(20001, 1, 5)],
    ['Warning: Back up Log as needed', 'Modify Datapoint Sample Rate below'],
  ],
  [['20000-2'], ['E-Mail Configuration', 'Use Encryption', 'Server']],
  [
    ['20001-0'],
    [
      'Warning: Back up Log as needed',
      'Auto Configure History',
      'Clear History Configuration',
      'Clear History Log',
    ],
  ],
  [['20030-0'], ['Number of network connections']],
  [['20030-1'], ['System Test Alarm', 'Action']],
  [['20030-2'], ['Component name display']],
  [
    [
      '20030-3',
      ...tabs(20051, 1, 5),
      ...tabs(20052, 1, 5),
      ...tabs(20071, 0, 3),
      '20092-1',
      ...tabs(20112, 0, 5),
    ],
    ['Sort by'],
  ],
  [['20030-4'], ['Host Comm error', 'Action']],
  [['20046-0'], ['Meter']],
  [['20046-1'], ['Type', 'Name']],
  [['20051-0'], ['Sort by', 'Address']],
  [
    ['20053-0'],
    [
      'Fan type',
      'Number of fans',
      'Fan staging',
      'Fan stage monitoring',
      'Auto rotate fans',
      'Control sensor',
      'Monitor dropleg temp',
      'Control method',
      'Target control type',
      'Target',
    ],
  ],
  [
    ['20059-1'],
    [
      'Alarms Suspended',
      'Low Pressure',
      'High Pressure',
      'High Pressure',
      'Comp. short cycle',
      'Low Pressure',
      'High Pressure',
      'Cond fan failure',
      'Cond fan failure',
      'Cond fan failure',
    ],
  ],
  [['20063-0'], ['Show only scanned devices', 'Auto defrost schedules', 'Show all Questions']],
  [['20065-1'], ['Name', 'Number of zone sensors', 'Load Shed Level', 'Fan type']],
  [
    ['20065-3'],
    [
      'High zone temp',
      'Low zone temp',
      'High humidity',
      'High supply temp',
      'High indoor CO2',
      'HVAC fan down',
    ],
  ],
  [['20079-0'], ['Channel LONWORKS', 'Channel MODBUS 1', 'Channel MODBUS 2']],
  [
    ['20081-0'],
    [
      'Name',
      'Bd-Pt',
      'Broadcast',
      'Type',
      'Control Input',
      'Minimum OFF',
      'Pre delay',
      'Post delay',
      'Load Shed Level',
      'Number of alarms',
    ],
  ],
  [tabs(20081, 1, 2), ['Name', 'Bd-Pt', 'Broadcast', 'Type', 'Number of alarms']],
  [['20081-4'], ['No. of conversions']],
  [['20081-5'], ['New Calc', 'Point Description']],
  [
    ['20083-0'],
    [
      'Rack label',
      'Refrig type',
      'Oil type',
      'Monitor phase loss',
      'Shutdown on OI Calc',
      'Suction Name',
    ],
  ],
  [['20083-5'], ['Use adaptive rail heat', 'Number of relays']],
  [['20084-0'], ['Show only scanned devices']],
  [['20085-0'], ['Store name', 'Street', 'City', 'Phone', 'Region 1', 'Region 2', 'Unit Name']],
  [['20085-1'], ['Add New User', 'Require Strong Password']],
  [['20085-2'], ['Add']],
  [
    ['20085-3'],
    [
      'Include in quick report',
      'Alarms',
      'Schedules',
      'Scanned devices',
      'Audit Trail',
      'Controller database',
    ],
  ],
  [
    ['20091-1'],
    ['Set date and time', 'Time zone offset (UTC/GMT -500=New York)', 'Operating Hours'],
  ],
  [['20091-8'], ['Make a selection', 'Press to enable all', 'Press to disable all']],
  [['20092-2'], ['Device Bluetooth interface']],
]

/** By menu id: what a list shows until the unit has sent its rows. */
export const LIST_PLACEHOLDERS = new Map(
  PAGES.flatMap(([menuIds, names]) => {
    const rows = names.map((name, li) => ({ li: String(li), name, value: 'Loading...' }))
    return menuIds.map((menuId) => [menuId, rows] as const)
  }),
)
