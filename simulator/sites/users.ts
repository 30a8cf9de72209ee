import { AccessLevel } from '@/unit/session/accessLevel'
import type { UserRecord } from '../records'

const { SUPERVISOR, TECHNICIAN, STOREMANAGER } = AccessLevel

/** Demo data: these open nothing but the simulated site. */
export const USERS = {
  supervisor: { user: 'Supervisor', password: 'Demo-2468', authtype: SUPERVISOR },
  manager: { user: 'Manager', password: 'Demo-1357', authtype: STOREMANAGER },
  refused: { user: 'Former', password: 'Demo-0000', authtype: TECHNICIAN, refused: true },
  expired: { user: 'Service', password: 'Demo-1999', authtype: TECHNICIAN, expired: true },
} satisfies Record<string, UserRecord>
