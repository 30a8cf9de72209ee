import type { DeviceName } from '@/unit/copy-settings/targets'
import type { StepColumn } from '../tables/StepTable'

export const DEVICE_COLUMNS: readonly StepColumn<DeviceName>[] = [
  { title: 't76', width: [110, 280], draw: ({ name }) => name },
  { title: 't57', width: [90, 160], draw: ({ address }) => address },
  { title: 't355', width: [110, 200], draw: ({ model }) => model },
]
