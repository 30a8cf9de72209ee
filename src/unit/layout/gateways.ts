import { type ConfigurationItem, toInteger } from '../menus/listItem'

export interface GatewayRow {
  key: number
  address: string
  model: string
  ipAddress: string
  /** The line that a tick writes. */
  li: ConfigurationItem
}

export function hasSkipQD300(lines: readonly ConfigurationItem[] = []): boolean {
  return lines.some(({ skipqd300 }) => skipqd300 === '1')
}

/** The one line that a unit sends in place of its gateways when it withholds them. */
export function findWithholdingLine([line, ...others]: readonly ConfigurationItem[]) {
  const isAlone = line && others.length === 0
  return isAlone && toInteger(line.ef) === 0 && toInteger(line.pnum) === 0 ? line : undefined
}

/** The list begins with the lines that select and clear all. A gateway's name holds its three fields. */
export function toGatewayRows(lines: readonly ConfigurationItem[]) {
  const [selectAll, clearAll, ...gateways] = lines.filter(
    ({ name, ef, pnum }) => name?.trim() && toInteger(ef) !== 0 && toInteger(pnum) === 0,
  )
  const rows = gateways.map((li, key): GatewayRow => {
    const [address = '', model = '', ipAddress = ''] = (li.name ?? '').trim().split(/\s+/)
    return { key, address, model, ipAddress, li }
  })
  return { selectAll, clearAll, rows }
}
