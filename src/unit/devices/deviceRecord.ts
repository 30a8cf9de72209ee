import type { OneOrMany } from '@/lib/lists'
import type { XmlValue } from '../wire/parseXml'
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
  /** A condenser's own number; on a suction group, that of its condenser, or "0" for none. */
  condenser?: string
  /** "1" keeps the record out of the list of generic devices. */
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
  alarm?: string
  defrost?: string
  /** Only on HVAC devices. */
  ambient?: string
  /** On a pack: what its suction groups show as `liquid`. */
  rec_bpidx?: string

  devicedetails?: DeviceDetails
  compressors?: { comp?: XmlValue; total?: string; refrigerant?: string; sctntemp?: string }
  fans?: { fan?: OneOrMany<XmlValue> }
  pump?: OneOrMany<XmlValue>
  louver?: OneOrMany<XmlValue>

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

export interface DeviceDetails {
  devicedetail?: OneOrMany<DeviceDetail>
  devicedetails?: DeviceDetails
}

export interface DeviceDetail {
  tag?: string
  name?: string
  value?: string
}

export interface DeviceParameter {
  tag?: string
  value?: XmlValue
}
