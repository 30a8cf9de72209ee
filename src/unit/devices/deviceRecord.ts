import { type OneOrMany, toArray } from '@/lib/lists'
import type { XmlRecord } from '../wire/parseXml'
import { AS_PARSED, hasFields, type Shape, type TextRecord, toRecord } from '../wire/reply'
import type { DeviceTypeName } from './deviceTypes'
import type { DeviceGroupType } from './enumerations'

/** A controller, pack, case, light, meter or I/O point as its unit describes it. */
export interface DeviceRecord {
  /** The `unit_addr` of the unit that holds the device. */
  host?: string
  name?: string
  /** A `StrType`. */
  type?: string
  /** An `SType`. */
  stype?: string
  /** A `ComboCode`. */
  combo?: string

  /** A `NodeType`. */
  nodetype?: string
  node?: string
  mod?: string
  point?: string
  iotype?: string
  /** The address as it is shown, such as "03-1.2". */
  addr?: string
  /** The index of the device at its address. Counted from 1 here, from 0 in commands. */
  bpidx?: string

  /** The position in the unit's layout. A member holds in `arg2` the `arg1` of its rack. */
  arg1?: string
  arg2?: string
  arg3?: string
  arg4?: string
  unit?: string
  rack_id?: string
  /**
   * A condenser's own number; on a suction group, that of its condenser, or "0" for none. In the
   * `EquipmentRecord` of a suction group, the condenser itself stands in place of its number.
   */
  condenser?: string | (DeviceNode & CondenserParts) | null
  /** On a suction group, "1" is chilled and "2" frozen. "1" keeps a record out of the generic devices. */
  suction?: string
  indent?: string

  modelname?: string
  /** The maker's product code, such as "990Q0001". */
  ordernum?: string
  /** Names the parameter catalogue; absent on devices that are only I/O. */
  device_id?: string
  /** The number of a generic device's description file. */
  filex?: string

  online?: string
  value?: string
  status?: string
  /** The setpoint. */
  ctrl_val?: string
  /** The setpoint again: some kinds of device give it only under this name. */
  setpoint?: string
  alarm?: string
  defrost?: string
  /** The calculated product temperature of a case. */
  cpt?: string
  /** On HVAC devices and condensers. */
  ambient?: string
  /** On HVAC devices: the humidity, the return and supply air, and the fan. */
  rh?: string
  returnt?: string
  supplyt?: string
  fanstatus?: string
  /** "1" on a condenser that is controlled by temperature, and not by pressure. */
  cntlByTemp?: string
  /** On a pack: what measures the liquid in its receiver, a sensor ("1") or an on/off input ("2"). */
  rec_type?: string
  /** The `bpidx` of that input. */
  rec_bpidx?: string

  /** On cases: the ids of the unit's schedules that they follow, or "0" for none. */
  defrost_sch_id?: string
  case_light_sch_id?: string
  shutdown_sch_id?: string
  /** On suction groups as well. */
  night_setback_sch_id?: string
  /** A case on the unit's own I/O carries its schedules with it. */
  schedules?: IoDefrostSchedule
  defrost_type?: string
  shutdown_schedules?: TextRecord
  shutdown_sched_cnt?: string
  /** The number of a lighting zone. */
  index?: string

  devicedetails?: DeviceDetails
  compressors?: Compressors
  fans?: { fan?: OneOrMany<MachineRecord> }
  pump?: OneOrMany<MachineRecord>
  louver?: OneOrMany<MachineRecord>

  /** Added by the grouping. */
  parameters?: DeviceParameter[]
  /** Added by the combo lists: the position among the devices of the list. */
  comboindex?: number
  comboindex_light?: number
}

/** A device, or a group of devices, in a device tree. */
export interface DeviceNode extends DeviceRecord {
  id: string
  groupType: DeviceGroupType
  deviceType: DeviceTypeName
  items?: DeviceNode[]
  /** The message that translates `name`, on groups that are ours and not the unit's. */
  nameKey?: string
}

export interface IoDefrostSchedule {
  num_scheds?: string
  /** Each text is a time such as 630. */
  start?: { _?: string }[]
  /** Bit masks of the weekdays and of the holidays. */
  defr_days?: string
  defr_hdays?: string
  /** How long a defrost lasts, in minutes. */
  interval?: string
  defrost_type?: string
}

/** A compressor, fan, pump or louver. */
export interface MachineRecord {
  name?: string
  addr?: string
  online?: string
  /** "1" is running or open, "0" stopped or closed. */
  state?: string
  alarm?: string
  status?: string
}

export interface CompressorRecord extends MachineRecord {
  /** How many there are. */
  unloaders?: string
  /** `state` is "1" while loaded. */
  unld?: OneOrMany<{ state?: string }>
}

interface Compressors {
  comp?: OneOrMany<CompressorRecord>
  /** The name that some units use for `comp`. */
  compressor?: OneOrMany<CompressorRecord>
  total?: string
  cap?: string
  dsch?: string
  refrigerant?: string
  sctntemp?: string
}

export interface CondenserParts {
  fans: { fan: MachineRecord[] }
  pump: MachineRecord[]
  louver: MachineRecord[]
}

export interface DeviceDetails {
  devicedetail?: OneOrMany<DeviceDetail>
  devicedetails?: DeviceDetails
}

export interface DeviceDetail {
  tag?: string
  name?: string
  value?: string
  /** A receiver control groups some of its details under one entry. */
  devicedetails?: { devicedetail?: OneOrMany<Omit<DeviceDetail, 'devicedetails'>> }
}

export interface DeviceParameter {
  tag?: string
  value?: string | Compressors['comp']
}

/** The elements of a reply's field as devices. An empty element is none. */
export function toDeviceRecords(field: XmlRecord[string]): DeviceRecord[] {
  return toArray(field)
    .map((device) => toRecord(device, DEVICE_SHAPE))
    .filter(hasFields)
}

const DETAIL_SHAPE: Shape<DeviceDetail> = { devicedetails: { devicedetail: [{}] } }
const COMPRESSOR_SHAPE: Shape<CompressorRecord> = { unld: [{}] }

const DEVICE_SHAPE: Shape<Omit<DeviceRecord, 'condenser' | 'parameters'>> = {
  devicedetails: {
    devicedetail: [DETAIL_SHAPE],
    devicedetails: { devicedetail: [DETAIL_SHAPE], devicedetails: AS_PARSED },
  },
  compressors: { comp: [COMPRESSOR_SHAPE], compressor: [COMPRESSOR_SHAPE] },
  fans: { fan: [{}] },
  pump: [{}],
  louver: [{}],
  schedules: { start: [{}] },
  shutdown_schedules: {},
}
