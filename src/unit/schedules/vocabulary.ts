/** The kinds of refrigeration schedule. Each name also begins the ids of its tree nodes. */
export enum ScheduleName {
  DEFROST = 'Defrost',
  CASE_LIGHTS = 'Case Lights',
  SHUTDOWN = 'Shutdown',
  NIGHT_SETBACK = 'Night Setback',
}

export enum ScheduleTreeId {
  STORE = 'store-0',
  STORE_HOURS = 'store-hours',
  LIGHTING = 'lighting-0',
  /** Stands in for the zones while their list cannot be read. */
  FIRST_ZONE = 'lighting-1',
  HVAC = 'hvac-0',
}

export enum ScheduleViewType {
  TABLE_VIEW = 'tableview',
  CALENDAR_VIEW = 'calendarview',
}

/** The unit's `schedType` codes. */
export enum SchedType {
  SCHED_CUSTOM = 0,
  SCHED_CASE_LIGHTS = 1,
  SCHED_NIGHTSB = 2,
  SCHED_SHUTDOWN = 3,
  SCHED_DEFROST = 4,
  SCHED_COORD_DEFROST = 5,
  SCHED_ADAPTIVE_DEFROST = 6,
}

/** By day number, which is also the day's bit in a mask: 0 is Sunday. */
export const WEEKDAY_LETTERS = [...'SMTWRFA']
export const HOLIDAY_DIGITS = [...'12345678']

export const DEFROST_TYPE_NAMES = ['None', 'Hot Gas', 'Time Off', 'Air', 'Electric']

export interface ScheduleTreeNode {
  id: string
  name?: string
  glyph?:
    | 'HOME'
    | 'OPENING_HOURS'
    | 'HOLIDAY_UMBRELLA'
    | 'REFRIGERATION'
    | 'DEFROST'
    | 'NO_ACCESS'
    | 'NIGHT_SETBACK'
    | 'LIGHTING'
    | 'MISC_ON_OFF'
    | 'HVAC'
  items?: readonly ScheduleTreeNode[]
  totalCase?: number
  totalSchedules?: number
}

/** The letters of the bits that are set, the lowest first. */
export function decodeBitMask(mask: string | undefined, letters: readonly string[]): string {
  return letters.filter((_, bit) => Number(mask) & (1 << bit)).join('')
}
