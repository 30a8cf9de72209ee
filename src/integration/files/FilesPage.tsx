import { FlaggedRouteSwitch } from '@/runtime/routing/FlaggedRouteSwitch'
import { routes } from '@/runtime/routing/routes'
import { DeviceFileEditor } from './DeviceFileEditor'
import { DeviceMappingPage } from './DeviceMappingPage'
import { FilesIndex } from './FilesIndex'

const { files } = routes.pages

const ROUTES = [
  { path: files.listPath, component: FilesIndex },
  { path: files.deviceIntegrationPath, component: DeviceFileEditor },
  { path: files.deviceManagementPath, component: DeviceMappingPage },
]

/** Its editors read and save files on this computer, and send none to a unit. */
export function FilesPage() {
  return <FlaggedRouteSwitch routes={ROUTES} redirectToIndex={false} />
}
