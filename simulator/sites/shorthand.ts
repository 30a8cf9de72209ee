import type { CaseRecord } from '../records'

/** "Dairy 1", "Dairy 2" ... */
export function numbered(name: string, count: number, setpoint?: number): CaseRecord[] {
  return Array.from({ length: count }, (_, index) => ({ name: `${name} ${index + 1}`, setpoint }))
}

export function minutesAgo(minutes: number) {
  return new Date(Date.now() - minutes * 60_000)
}
