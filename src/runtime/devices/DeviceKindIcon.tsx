import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import { StrType } from '@/unit/devices/enumerations'
import {
  type DeviceTest,
  hasType,
  isCondenser,
  isEnergyMeter,
  isHeatReclaim,
  isHpControl,
  isLighting,
  isLightingZone,
  isOiPoint,
  isRackPack,
  isReceiverControl,
  isRoPoint,
  isSiPoint,
  isSuctionDevice,
  isSuctionWithDevices,
  isTapWater,
  isVoPoint,
} from '@/unit/devices/predicates'

/** Draws nothing for a device of no known kind. */
export function DeviceKindIcon({ device, size = 24 }: { device: DeviceRecord; size?: number }) {
  const { palette } = useTheme()
  return <Icon glyph={findKindGlyph(device)} size={size} color={palette.text.disabled} />
}

export function findKindGlyph(device: DeviceRecord): string | undefined {
  return GLYPH_TESTS.find(([, holds]) => holds(device))?.[0]
}

export const DEVICE_TYPE_GLYPHS: Record<DeviceTypeName, string> = {
  refrig: ICON.REFRIGERATION,
  hvac: ICON.HVAC,
  lights: ICON.LIGHTING,
  meter: ICON.ELECTRICS,
  misc: ICON.MISC,
}

/** The first test that holds decides. */
const GLYPH_TESTS: [string, DeviceTest][] = [
  [ICON.PACK_RACK, isRackPack],
  [ICON.PACK_RACK, isSuctionWithDevices],
  [ICON.CONDENSER, isCondenser],
  [ICON.SUCTION_GROUP, isSuctionDevice],
  [ICON.CASE_EVAPORATOR, hasType(StrType.STR_TYPE_EVAPIO, StrType.STR_TYPE_EVAP)],
  [ICON.RECEIVER, isReceiverControl],
  [ICON.HP_CONTROL, isHpControl],
  [ICON.HEAT_RECLAIM, isHeatReclaim],
  [ICON.TAP_WATER, isTapWater],
  [ICON.HVAC, hasType(StrType.STR_TYPE_HVAC)],
  [ICON.LIGHTING, isLighting],
  [ICON.LIGHTING_ZONE, isLightingZone],
  [ICON.METER, isEnergyMeter],
  [ICON.MISC_ON_OFF, isOiPoint],
  [ICON.MISC_RELAY_OUTPUT, isRoPoint],
  [ICON.MISC_SENSOR_INPUT, isSiPoint],
  [ICON.MISC_VARIABLE_OUTPUT, isVoPoint],
  [ICON.MISC_LEAK_SENSOR, hasType(StrType.STR_TYPE_LEAK)],
  [ICON.MISC_CALCULATION, hasType(StrType.STR_TYPE_CALPT)],
  [ICON.MISC_MANAGER_OVERRIDE, hasType(StrType.STR_TYPE_OVERRIDE)],
]
