import type { SecurityMode } from '@/unit/wire/metadata'
import type { Quantity } from './plant/quantities'
import type { MenuRecord } from './topics/menus/rows'
import type { WizardsRecord } from './topics/wizards/records'
import type { EdfFile } from './updates/edfFiles'

/** A site as plain data. Everything that a test does not care about can be left out. */
export interface SiteRecord {
  /** The first is the one to log in to; a unit's place in the list is its address. */
  units: [UnitRecord, ...UnitRecord[]]
  storeName?: string
  /** The scheme of each unit's `url`. Units answer both on their one port. Default "https:". */
  protocol?: 'http:' | 'https:'
  /** Shared by all units that have none of their own. Default: the demo users. */
  users?: UserRecord[]
  /** Values drift, defrosts run, alarms come and go. Otherwise every read gives the same answer. */
  live?: boolean
  seed?: number
}

export type SecurityLevel = `${SecurityMode}`

export interface UnitRecord extends WizardsRecord {
  name: string
  software?: string
  /** Left out for the older generations, which have neither metadata nor sessions. */
  security?: SecurityLevel
  /** The unit wants its security level chosen before anything else. */
  asksForSecurityLevel?: boolean
  /** The version of its package. An update changes these three, and `software`. */
  installationVersion?: string
  orbosVersion?: string
  edfVersion?: string
  /** Default: `installedEdfFiles()`. */
  edfFiles?: EdfFile[]
  /** The rows of its diagnostic log. Default 120. */
  logLength?: number
  users?: UserRecord[]
  strongPasswords?: boolean
  pollingSuspended?: boolean
  /** 0 dashboard, 1 equipment, 2 graphic view, 3 alarms. */
  homeScreen?: number
  /** Laid over the head of `read_units`: `{ tempunits: '3', dateformat: '0', macAddr: ... }`. */
  fields?: Record<string, string>
  /** Laid over the unit's entry in the internal network list; the proxy finds it under that too. */
  network?: Record<string, string>
  /** Laid over its entry in the external network list. */
  internet?: Record<string, string>
  /** Laid over its entry in its own two lists only; false for a unit that does not list itself. */
  listsItself?: false | Record<string, string>
  /** Milliseconds that its clock is ahead of the computer's. */
  clockAhead?: number
  /** How far its history reaches back from the site's start, in milliseconds. Default: 60 days. */
  hasLoggedFor?: number
  /** Seconds between two logged samples. Default 120. */
  sampleRate?: number
  /** It logged nothing then. In milliseconds, on the computer's clock. */
  powerCut?: { from: number; to: number }
  /** Its answer to `read_report` names the file, but not where that lies. */
  reportNamesNoArea?: boolean

  /** By the day's name, where it is not 06:00 to 22:00. The plant keeps to the usual hours. */
  storeHours?: Record<string, { open: string; close: string }>
  holidays?: HolidayRecord[]
  /** A schedule's id is its place in the list, from 1. */
  schedules?: ScheduleRecord[]

  racks?: RackRecord[]
  packs?: PackRecord[]
  hvac?: HvacRecord[]
  lightingZones?: ZoneRecord[]
  meters?: DeviceRecord[]
  sensors?: DeviceRecord[]
  inputs?: DeviceRecord[]
  relays?: DeviceRecord[]
  variableOutputs?: DeviceRecord[]
  leakDetectors?: DeviceRecord[]
  drives?: DeviceRecord[]
  alarms?: AlarmRecord[]

  /** By area and name: `{ 'user/floor.flp': '...' }`. */
  files?: Record<string, string | Uint8Array>
  database?: string | Uint8Array
  /** Bytes in one piece of a download, rounded up to a multiple of three. */
  pieceSize?: number
  /** Some software puts the next offset of a download in apostrophes. */
  quotesOffsets?: boolean
  /** By table address; each tab joins the built-in ones, or takes the place of one. */
  menus?: Record<string, MenuRecord>
  /** How long a restart that a command asks for keeps the unit away, in milliseconds. */
  restartTime?: number
  /** How long the unit goes on working before such a restart, in milliseconds. */
  restartDelay?: number
  /** What such a command, though carried out, gets in place of its answer. */
  onRestart?: 'closes' | 'hangs' | 'http-500'
  /** After an update or a rollback, the unit comes back with the software that it had. */
  keepsSoftware?: boolean
}

export interface UserRecord {
  user: string
  password: string
  /** The access mask. */
  authtype: string
  language?: string
  refused?: boolean
  expired?: boolean
}

export interface DeviceRecord {
  name: string
  /** In °C, bar or kW: what the main value moves around. */
  setpoint?: number
  /** What it was until a user changed it, oldest first. Of the plant's time. */
  formerSetpoints?: { until: number; setpoint?: number }[]
  /** Pins the main value; 1 and 0 for whatever is on or off. */
  value?: number
  offline?: boolean
  logsNothing?: boolean
  /** These two take the place of the unit's. */
  sampleRate?: number
  hasLoggedFor?: number
  /** The tag of a parameter that reads "NaN" with its unit. */
  readsNaN?: string
  /** The tag under which the device lists bring its value along. */
  listedTag?: string
  /** Wired to the unit's own I/O: no model, no `device_id`, no parameters. */
  withoutModel?: boolean
  /** One of `OTHER_MODELS`, in place of the usual model of its kind. */
  ordernum?: string
  /** A controller's address. Default: by its place in the unit's lists. */
  node?: number
  /** The copy wizard takes a shorter way with a controller of this family. */
  isRZ2?: boolean
  /** By their names in the copy wizard, those that are not as delivered. */
  settings?: Record<string, number>
  /** Fills its parameters in the copy wizard up to so many. */
  parameterCount?: number
  /** A line without a switch above its parameters, where the copy wizard offers them. */
  parameterHeading?: string
  /** What a sensor measures, if not a temperature. */
  quantity?: Quantity
  /** A zone, light or relay that is on while the store is closed, instead of while it is open. */
  atNight?: boolean
  /** Laid over the device's record on the wire: `{ addr: '00-0.0' }`. */
  fields?: Record<string, string>
}

export interface CaseRecord extends DeviceRecord {
  /** Three evaporators on one controller. A pinned `value` is that of the first. */
  threeSections?: boolean
  /** In the layout it is a further section of the case before it. */
  isSection?: boolean
  /** What a case without a model does, if not cool goods. */
  circuit?: 'Subcooler' | 'Monitoring'
  defrosting?: boolean
  /** A case without a model follows no shared schedule, but defrosts daily at these times. */
  ownDefrosts?: string[]
  /** When somebody started a defrost by hand, oldest first. Of the plant's time. */
  startedDefrosts?: number[]
  /** On a live site the case runs warm every twenty minutes, into an alarm and out of it. */
  runsWarm?: boolean
}

export interface RackRecord extends DeviceRecord {
  /** Its type in a scan. Default: "rack", which the unit runs through its own I/O. */
  packType?: 'rack' | 'nocomp' | 'gen_pack'
  condenser?: CondenserRecord
  suctionGroups?: SuctionGroupRecord[]
}

/** A rack that runs on CO2. */
export interface PackRecord extends DeviceRecord {
  gasCooler: CondenserRecord
  hpControl: DeviceRecord
  receiver: DeviceRecord
  heatReclaim?: DeviceRecord
  tapWater?: DeviceRecord
  suctionGroups: SuctionGroupRecord[]
  /** The name of the unit's sensor that measures the liquid in the receiver. */
  levelSensor?: string
}

export interface CondenserRecord extends DeviceRecord {
  /** 1 to 4. */
  fanInAlarm?: number
  /** It has a pump and two louvers besides its fans. */
  evaporative?: boolean
}

export interface SuctionGroupRecord extends DeviceRecord {
  cases?: CaseRecord[]
  staging?: StagingRecord
  /** 1 to 3. */
  offlineCompressor?: number
}

export interface StagingRecord {
  /** An unloader is given as its percentage of the capacity. */
  compressors: { capacity: number; unloaders?: number[] }[]
  /** From the lowest bit: a compressor, its unloaders, the next compressor ... */
  steps: number[]
}

export interface ZoneRecord extends DeviceRecord {
  lights?: DeviceRecord[]
  periods?: Period[]
}

export interface HvacRecord extends DeviceRecord {
  /** One without a model is otherwise an air handler. */
  isRooftop?: boolean
  /** It dehumidifies if it has that list, even an empty one. */
  setbacks?: Partial<
    Record<'cooling' | 'heatReclaim' | 'auxiliaryHeat' | 'dehumidification', Period[]>
  >
}

export interface Period {
  /** "22:00", or counted from the store's opening and closing: "-00:30". */
  on: string
  off: string
  /** From Sunday: "-MTWRF-". Default: every day. */
  days?: string
  /** The numbers of the holidays on which it runs too: "13". Default "1". */
  holidays?: string
}

export interface ScheduleRecord {
  name: string
  usage: 'Defrost' | 'Case Lights' | 'Night Setback' | 'Shutdown'
  periods: Period[]
  /** The names of the cases that follow it. */
  cases: string[]
}

export interface HolidayRecord {
  name: string
  /** "24/12" */
  start: string
  end?: string
  open: string
  close: string
}

export interface AlarmRecord {
  /** What happened. */
  name: string
  /** The name of the device that raised it; without one the unit itself did. */
  device?: string
  /** Default: one above the highest so far, from 1001. */
  ref?: number
  state?: 'active' | 'acked' | 'cleared'
  occurredAt?: Date
  /** 1 to 8. */
  actionNumber?: number
  level?: 'Critical' | 'Severe' | 'Normal' | 'Log only'
  /** The limit and the value that broke it, in the device's own quantity. */
  setting?: number
  value?: number
}
