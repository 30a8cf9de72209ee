import type { ConfigurationItem } from './listItem'

export interface AuditTrailRow {
  index: string | undefined
  eventId: string
  eventTime: string
  eventRole: string
  eventInfo: string
}

/** The unit lays number, date, time and role out as columns of the row's name. */
export function toAuditTrailRow({ li, name = '', value = '' }: ConfigurationItem): AuditTrailRow {
  const [eventId = '', date = '', time = '', eventRole = ''] = name.trim().split(/\s+/)
  return { index: li, eventId, eventTime: `${date} ${time}`.trim(), eventRole, eventInfo: value }
}
