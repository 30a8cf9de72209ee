import { AccessLevel } from '@/unit/session/accessLevel'
import type { SiteRecord, UserRecord } from '../records'

const { SUPERVISOR, TECHNICIAN, STOREMANAGER } = AccessLevel

/** Demo data: these open nothing but the simulated site. */
export const USERS = {
  supervisor: { user: 'Supervisor', password: 'Demo-2468', authtype: SUPERVISOR },
  manager: { user: 'Manager', password: 'Demo-1357', authtype: STOREMANAGER },
  refused: { user: 'Former', password: 'Demo-0000', authtype: TECHNICIAN, refused: true },
  expired: { user: 'Service', password: 'Demo-1999', authtype: TECHNICIAN, expired: true },
} satisfies Record<string, UserRecord>

/** Supervisors who read another language. A site has them only when its `users` name them. */
export const FOREIGN_USERS = {
  german: { user: 'Techniker', password: 'Demo-4949', authtype: SUPERVISOR, language: 'German' },
  chinese: { user: 'Jishuyuan', password: 'Demo-8686', authtype: SUPERVISOR, language: 'Chinese' },
} satisfies Record<string, UserRecord>

export const ALL_USERS = { ...USERS, ...FOREIGN_USERS }

export const withForeignUsers = (site: SiteRecord): SiteRecord => ({
  ...site,
  users: Object.values(ALL_USERS),
})
