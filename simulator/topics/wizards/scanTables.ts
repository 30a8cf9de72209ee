import { perUnit } from '../../state'
import { all, integer, label, type Row, select, toggle } from '../menus/rows'
import { type Subject, TABLE_NAMED } from '../menus/tables'
import { limitsOf } from './records'
import { addWizard, tickAllRows, tickRow } from './wizardRows'

const GATEWAYS = ['5 GW-A 192.168.1.20', '6 GW-A 192.168.1.21', '7 GW-B 192.168.1.22']

const tickedGatewaysOf = perUnit(() => new Set<string>())

/** Steps whose screens ask with commands of their own. */
const listless = (...labels: string[]) => labels.map((name) => ({ label: name }))

addWizard(TABLE_NAMED.wiz_scan, [
  { label: 'Refrigeration' },
  { label: 'Network', rows: networkRows },
  { label: 'Gateways', rows: gatewayRows },
  ...listless('Discovery', 'Compressors', 'Circuits', 'Suction groups', 'Summary'),
])

addWizard(TABLE_NAMED.wiz_scan_hvac, [
  { label: 'Introduction' },
  { label: 'Network', rows: networkRows },
  ...listless('Discovery', 'HVAC', 'Zones', 'Sensors', 'Schedules', 'Summary'),
])

function networkRows({ unit }: Subject): Row[] {
  const max = limitsOf(unit).max_naddr
  const rows = [
    toggle('Scan LONWORKS'),
    toggle('Scan MODBUS 1', true),
    select('Baud rate', ['9600', '19200', '38400'], { value: 2, ind: 1 }),
    toggle('Scan MODBUS 2'),
    ...all({ page: 1 }, [
      integer('First address', 1, { min: 1, max }),
      integer('Last address', max, { min: 1, max }),
    ]),
  ]
  const fields = { skipqd300: unit.record.skipsGateways ? 1 : undefined }
  // Both wizards scan the same network.
  return rows.map((row) => ({ ...row, fields, setting: `scan: ${row.name}` }))
}

function gatewayRows({ unit }: Subject): Row[] {
  const { gateways = GATEWAYS, withholdsGateways } = unit.record
  if (withholdsGateways) return [label('Not authorized to select gateways', '', { pnum: 0 })]
  const ticked = tickedGatewaysOf(unit)
  const rows = [
    ...tickAllRows(gateways, ticked),
    ...gateways.map((name) => tickRow(name, name, ticked)),
  ]
  return rows.map((row, place) => ({ ...row, pnum: 0, bnum: place + 1 }))
}
