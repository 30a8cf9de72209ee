import { type ConfigurationItem, toInteger } from './listItem'

/** How a point is connected: the `iotype` of its address row. */
export enum NetworkNodeType {
  NODE_TYPE_OI = '0',
  NODE_TYPE_RCO = '20',
  NODE_TYPE_CTRL = '21',
  NODE_TYPE_CALC = '22',
  NODE_TYPE_NA = '255',
}

/** The `pnum` of the rows that describe a point. Its address has one of a range of numbers. */
export enum NetworkPointPnum {
  PN_OCTL_DESCRIPTION = 4241,
  PN_OCTL_NAME = 4657,
  PN_ANLG_NAME = 4553,
  PN_DIGI_NAME = 4606,
  PN_LITE_WBX_NAME = 4136,
  PN_DBSY_DIGI_OI_BDPT_NUM = 4701,
  PN_DBSY_OCTL_GN_BDPT_NUM = 4717,
  PN_ANLG_VALUE_TYPE = 4565,
  PN_DIGI_VALUE_TYPE = 4617,
}

/** A point's name row, with its `value` as `name`, and the rows that belong to it. */
export interface NetworkPointRow extends ConfigurationItem {
  addressLine?: ConfigurationItem
  optionsLine?: ConfigurationItem
}

export function groupNetworkPointRows(items: readonly ConfigurationItem[] = []): NetworkPointRow[] {
  const rows: NetworkPointRow[] = []
  for (const item of items) {
    const line = lineOf(toInteger(item.pnum))
    const last = rows.at(-1)
    if (line === 'nameLine') rows.push({ ...item, name: item.value })
    else if (line && last) last[line] = item
    else if (line) rows.push({ [line]: item })
  }
  return rows
}

export function findNetworkPointRow(rows: readonly NetworkPointRow[], item: ConfigurationItem) {
  return rows.find(({ addressLine }) => addressLine && addressLine.li === item.li)
}

function lineOf(pnum: NetworkPointPnum) {
  switch (pnum) {
    case NetworkPointPnum.PN_OCTL_DESCRIPTION:
    case NetworkPointPnum.PN_OCTL_NAME:
    case NetworkPointPnum.PN_ANLG_NAME:
    case NetworkPointPnum.PN_DIGI_NAME:
    case NetworkPointPnum.PN_LITE_WBX_NAME:
      return 'nameLine'
    case NetworkPointPnum.PN_ANLG_VALUE_TYPE:
    case NetworkPointPnum.PN_DIGI_VALUE_TYPE:
      return 'optionsLine'
    default:
      return pnum >= NetworkPointPnum.PN_DBSY_DIGI_OI_BDPT_NUM &&
        pnum <= NetworkPointPnum.PN_DBSY_OCTL_GN_BDPT_NUM
        ? 'addressLine'
        : undefined
  }
}
