import { toArray } from '@/lib/lists'
import { findTreeItemById } from '@/lib/trees'
import type { CondenserParts, DeviceNode, DeviceRecord } from './deviceRecord'
import { ComboCode, StrType } from './enumerations'
import {
  isCondenser,
  isDrive,
  isEnergyMeter,
  isHeatReclaim,
  isHpControl,
  isLighting,
  isMiscIoType,
  isRackPack,
  isReceiverControl,
  isSuctionDevice,
  isTapWater,
} from './predicates'
import { findParentRack } from './refrigerationTree'

/** The kind of a piece of equipment, which decides its icon and its status view. */
export enum EquipmentGroupType {
  Default = 'default',
  Suction = 'suction',
  Condenser = 'condenser',
  HPCO = 'hp_control',
  RECE = 'receiver_control',
  HEAR = 'heat_reclaim',
  HTWA = 'tap_water',
  HVAC = 'hvac',
  RackPack = 'rack_pack',
  METER = 'meter',
  LIGHTING = 'lights',
  MISC = 'misc',
  EVAPIO = 'EVAPIO',
  ECFAN = 'ECFAN',
  DRIVE = 'Drive',
}

/** A tree node with what its status view shows of its neighbours. */
export interface EquipmentRecord extends DeviceNode {
  /** On a suction group: the input that measures its liquid, or until that is read, its index. */
  liquid?: string | DeviceRecord | null
  /** On a rack or pack. */
  devices?: DeviceNode[]
}

export function getEquipmentGroupType(device: TypedDevice): EquipmentGroupType {
  return GROUP_TYPE_TESTS.find(([, holds]) => holds(device))?.[0] ?? EquipmentGroupType.Default
}

export function resolveEquipmentRecord(
  id: string | null | undefined,
  tree: readonly DeviceNode[],
): EquipmentRecord | null {
  const node = findTreeItemById(id, tree)
  if (!node) return null
  switch (getEquipmentGroupType(node)) {
    case EquipmentGroupType.RackPack:
      return { ...node, devices: node.items ?? [] }
    case EquipmentGroupType.Suction:
      return resolveSuctionGroup(node, findParentRack(node, tree))
    case EquipmentGroupType.Condenser:
      return normalizeCondenserRecord(node)
    default:
      return node
  }
}

export function normalizeCondenserRecord<Device extends DeviceRecord>(
  device: Device,
): Device & CondenserParts {
  return {
    ...device,
    fans: { ...device.fans, fan: toArray(device.fans?.fan) },
    pump: toArray(device.pump),
    louver: toArray(device.louver),
  }
}

type TypedDevice = DeviceRecord & { deviceType?: string }

/** The first test that holds decides. */
const GROUP_TYPE_TESTS: [EquipmentGroupType, (device: TypedDevice) => boolean][] = [
  [EquipmentGroupType.RackPack, isRackPack],
  [EquipmentGroupType.Suction, isSuctionDevice],
  [EquipmentGroupType.Condenser, isCondenser],
  [EquipmentGroupType.HPCO, isHpControl],
  [EquipmentGroupType.LIGHTING, isLighting],
  [
    EquipmentGroupType.LIGHTING,
    ({ deviceType, type }) => deviceType === 'lights' && type === StrType.STR_TYPE_ZONE,
  ],
  [EquipmentGroupType.RECE, isReceiverControl],
  [EquipmentGroupType.HEAR, isHeatReclaim],
  [EquipmentGroupType.HTWA, isTapWater],
  [EquipmentGroupType.METER, isEnergyMeter],
  [EquipmentGroupType.MISC, isMiscIoType],
  [EquipmentGroupType.HVAC, ({ combo }) => combo === ComboCode.COMBO_HVAC],
  [EquipmentGroupType.DRIVE, isDrive],
]

function resolveSuctionGroup(group: DeviceNode, rack: DeviceNode | undefined): EquipmentRecord {
  // The suction groups carry the number too.
  const condenser =
    group.condenser && group.condenser !== '0'
      ? rack?.items?.find((item) => isCondenser(item) && item.condenser === group.condenser)
      : undefined
  return {
    ...group,
    condenser: condenser ? normalizeCondenserRecord(condenser) : null,
    liquid: rack?.rec_bpidx ?? null,
  }
}
