import type { Translate } from '@/lib/text'
import { DeviceBusLabel, DeviceBusType, LayoutDeviceType } from './enumerations'

const TYPE_NAME_KEYS = new Map<string, string>([
  [LayoutDeviceType.RACK, 't479'],
  [LayoutDeviceType.RACKSUCT, 't402'],
  [LayoutDeviceType.GEN_SUCT, 't402'],
  [LayoutDeviceType.NO_COMP_SUCT, 't402'],
  [LayoutDeviceType.NO_COMP, 't480'],
  [LayoutDeviceType.CIRCUIT, 't481'],
  [LayoutDeviceType.GEN_CIRCUIT, 't482'],
  [LayoutDeviceType.GEN_DRIVE, 't256'],
  [LayoutDeviceType.HVAC, 't87'],
  [LayoutDeviceType.GEN_HVAC, 't87'],
  [LayoutDeviceType.GEN_PACK, 't188'],
  [LayoutDeviceType.UNKNOWN, 't483'],
])

export function layoutDeviceTypeName(kind: string, t: Translate): string {
  if (kind === LayoutDeviceType.QD300) return kind.toUpperCase()
  const key = TYPE_NAME_KEYS.get(kind)
  return key ? t(key) : `${t('t484')} ${kind}`
}

const BUS_LABELS = new Map<number, string>([
  [DeviceBusType.LON, DeviceBusLabel.LON],
  [DeviceBusType.MODBUS, DeviceBusLabel.MODBUS],
  [DeviceBusType.QD300, DeviceBusLabel.QD300],
  [DeviceBusType.EXT_MODBUS, DeviceBusLabel.EXT_MODBUS],
  [DeviceBusType.RZ2_IP, DeviceBusLabel.RZ2_IP],
])

export function busName(bus: number, ip = ''): string {
  if (bus === DeviceBusType.SNMP) return `${DeviceBusLabel.SNMP} ${ip}`
  return BUS_LABELS.get(bus) ?? '-'
}
