import { type DiscoveryStatusColor, LayoutDeviceType } from './enumerations'

/** One device of a layout: as a scan found it, and then as the wizard's steps edit it. */
export interface DiscoveryTableRow {
  /** The row's number in this run of the wizard. The unit does not know it. */
  deviceId: number
  deviceType: LayoutDeviceType
  /** The name of `deviceType`, for the user. */
  type: string
  name: string
  /** "-" for a kind that has none, "0" while it is not set. */
  address: string
  model: string
  /** The entry of the model list that is shown for the row. */
  listname?: string
  /** The position of that entry, from 1; 0 for none. */
  model_idx: number
  status: DiscoveryStatusColor
  code?: string
  version?: string
  deviceBus?: string
  file?: string
  device?: string
  ip?: string

  /** Numbers as texts: "0" is no, though it is true in a condition. */
  online?: string
  cfg?: string
  subcool?: string
  is_monitor?: string

  /** The numbers of its pack and suction group; 0 and `UNASSIGNED` are none. */
  rk: number
  sg: number
  /** Of a pack, and repeated on its suction groups. */
  num_sg: number
  max_sg: number
  /** Of a case: its suction group, its position there, and its section. */
  dim1?: string
  dim2?: string
  dim3?: string
  /** The number of an HVAC unit. */
  ah?: number

  category?: number
  /** 1 for a controller that can run several sections. */
  multi?: number
  cat1?: string
  cat2?: string
  case_type?: string
  circ_type?: string
  sc?: string
  mx_naddr?: string

  removed?: boolean
  newDevice?: boolean
  assigned?: boolean
}

/** A pack holds suction groups, these hold cases, and a case holds its further sections. */
export interface LayoutTreeNode {
  /** The `deviceId` of its row. */
  id: number
  /** The name of a glyph. */
  icon: string
  name: string
  address: string
  model?: string
  items: LayoutTreeNode[]
  allowRowSelection?: boolean
}

/** The limits of a refrigeration layout, as the texts that the unit sent. */
export interface LayoutConstraints {
  /** The highest address. */
  max_naddr?: string
  /** The longest name. */
  max_name?: string
  /** The most generic packs and circuits together. */
  max_octl?: string
  max_rk?: string
  /** The most suction groups of all packs together. */
  max_sg?: string
  /** Where the generic models begin in the circuits' model list. */
  gen_ofs_ct?: string
  [unused: string]: string | undefined
}

/** The models of one class. Their positions have meaning. */
export interface DeviceModelList {
  type: number
  modelList: { _: string }[]
}

export const UNASSIGNED = 255

type Kind = Pick<DiscoveryTableRow, 'deviceType'>

const { RACK, NO_COMP, GEN_PACK, RACKSUCT, NO_COMP_SUCT, GEN_SUCT, CIRCUIT, GEN_CIRCUIT } =
  LayoutDeviceType

export function isPackRow({ deviceType }: Kind) {
  return deviceType === RACK || deviceType === NO_COMP || deviceType === GEN_PACK
}

export function isSuctionRow({ deviceType }: Kind) {
  return deviceType === RACKSUCT || deviceType === NO_COMP_SUCT || deviceType === GEN_SUCT
}

export function isCircuitRow({ deviceType }: Kind) {
  return deviceType === CIRCUIT || deviceType === GEN_CIRCUIT
}

/** A number that the unit sent as text; 0 when it is missing or none. */
export function toCount(text: string | undefined): number {
  return Number(text) || 0
}

export function maxDeviceId(rows: readonly DiscoveryTableRow[]): number {
  return Math.max(0, ...rows.map(({ deviceId }) => deviceId))
}
