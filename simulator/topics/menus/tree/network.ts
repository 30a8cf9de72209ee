/*
 * Shows a unit's network nodes: how many are configured and online, its points and controllers,
 * and a simulated download. The download keeps only its starting time, and each read works out the
 * progress from the site's clock. Starting it suspends polling on the unit's record, and the
 * upload action in the overview lets polling run again. Changing a node's address alters the
 * device itself, not a kept value.
 */
import { ComboCode, NodeType } from '@/unit/devices/enumerations'
import type { Device } from '../../../plant/layOutDevices'
import { perUnit } from '../../../state'
import { identityRows, nameRow } from '../deviceRows'
import { devicesOfCombo } from '../lists'
import { action, all, label, nodeNumber, paged, select, subView, toggle } from '../rows'
import { addMenus, ofDevice, type Subject } from '../tables'

const DOWNLOAD_TIME = 12_000
const RELAY_TABLE = 20072

const NODE_TYPES: [name: string, nodetype: NodeType][] = [
  ['Controllers', NodeType.NODETYPE_GN],
  ['Utility meters', NodeType.NODETYPE_EM],
  ['Relay outputs', NodeType.NODETYPE_RO],
  ['On/off inputs', NodeType.NODETYPE_OI],
  ['Sensor inputs', NodeType.NODETYPE_SI],
  ['Variable outputs', NodeType.NODETYPE_VO],
]

/**
 * Endlessly long ago, so that before the first download the share is infinite and counts as
 * finished.
 */
const downloadOf = perUnit(() => ({ startedAt: Number.NEGATIVE_INFINITY }))

addMenus({
  20091: { 6: { label: 'Network nodes', opens: 20079 } },
  20079: {
    0: { label: 'Overview', rows: overviewRows },
    1: { label: 'Points', opens: 20071 },
    7: { label: 'Download', rows: downloadRows },
  },
  20071: {
    0: { label: 'Relays', rows: relayRows },
    1: { label: 'Sensors', rows: sensorRows },
    2: { label: 'Controllers', rows: controllerRows },
  },
  [RELAY_TABLE]: {
    0: {
      label: 'Relay',
      combo: ComboCode.COMBO_RO,
      rows: ofDevice((unit, relay) => [...identityRows(unit, relay), toggle('Manual override')]),
    },
  },
})

export function controllersOf({ unit }: Subject) {
  return unit.devices.filter(({ fields }) => fields.nodetype === NodeType.NODETYPE_GN)
}

function overviewRows({ unit }: Subject) {
  const channel = (name: string, value: number) => select(name, ['Disabled', 'Enabled'], { value })
  const counts = NODE_TYPES.map(([name, nodetype]) => {
    // Two numbers in one text, configured first: 5 nodes with 1 offline read '5  4'.
    const nodes = unit.devices.filter(({ fields }) => fields.nodetype === nodetype)
    return label(name, `${nodes.length}  ${nodes.filter(({ record }) => !record.offline).length}`)
  })
  // Comes last in the list when it is shown, because rows without a `pnum` are numbered by place,
  // and one further up would shift those after it.
  const pause = label('Polling', 'Suspended for 45 min', {
    token: '0|{Polling_Config}',
    fields: { width: '0|{Suspended_45min}' },
  })
  return [
    channel('Channel LONWORKS', 0),
    channel('Channel MODBUS 1', 1),
    channel('Channel MODBUS 2', 0),
    // Clients also send this one without having read it, and then name no `pnum`.
    action('Upload network nodes', {
      ef: 100277,
      pnum: 0,
      onWrite: () => Object.assign(unit.record, { pollingSuspended: false }),
    }),
    label('Node type', 'Configured  Online', { token: '0|{Node_Type}' }),
    ...paged(all({ token: '0|{Node_Type}', ind: 1 }, counts), 2),
    ...(unit.record.pollingSuspendedFor45Minutes ? [pause] : []),
  ]
}

function downloadRows(subject: Subject) {
  const { site, record } = subject.unit
  const download = downloadOf(subject.unit)
  const { length } = controllersOf(subject)
  // From 0 at the start to 1 after 12 seconds. With 8 controllers, 3 seconds give 0.25, so 2 are
  // done and node 3 is under way.
  const share = (site.now() - download.startedAt) / DOWNLOAD_TIME
  // A blank takes the text's place once the download is over, so the list keeps its number of
  // rows.
  const progress = (name: string) => label(share < 1 ? name : ' ')
  return [
    action('Download network nodes', {
      ef: 100276,
      onWrite() {
        download.startedAt = site.now()
        record.pollingSuspended = true
      },
    }),
    label('Controllers', String(length)),
    label('Polling', record.pollingSuspended ? 'Suspended' : 'Running'),
    progress(`Downloading node ${Math.floor(share * length) + 1}`),
    progress(`${Math.floor(share * length)} of ${length} nodes done`),
  ]
}

function relayRows({ unit }: Subject) {
  // The opened table has a `combo`, so its relay is found by the device that the command names,
  // and not by the parent row.
  return devicesOfCombo(unit, ComboCode.COMBO_RO).map(({ record, fields }) =>
    subView(record.name, fields.addr ?? '', RELAY_TABLE, { fields: { combo: fields.comboindex } }),
  )
}

function sensorRows({ unit }: Subject) {
  const sensors = devicesOfCombo(unit, ComboCode.COMBO_SI)
  return sensors.flatMap((sensor, place) => identityRows(unit, sensor, place + 1))
}

function controllerRows(subject: Subject) {
  // Both rows of a controller carry the same `bnum`, counted from 1. Their `pnum` is the same for
  // every controller, so `bnum` alone tells one controller from the next.
  return controllersOf(subject).flatMap((controller, place) => [
    nameRow(subject.unit, controller, { pnum: 4657, bnum: place + 1 }),
    nodeRow(controller, place + 1),
  ])
}

function nodeRow({ fields }: Device, bnum: number) {
  return nodeNumber('Address', Number(fields.node), {
    pnum: 4717,
    bnum,
    ind: 1,
    // Both fields change together, as other lists show `addr`: node 12 becomes '12' and '00-12'.
    // Neither is among the fields that name a device in a command, so the controller is still
    // found afterwards.
    onWrite: (node) => Object.assign(fields, { node: String(node), addr: `00-${node}` }),
  })
}
