import { useBusyDialog } from '@/runtime/modals/BusyDialog'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import type { SoftwareUpdateModalProps } from './SoftwareUpdateModal'

const SoftwareUpdateModal = lazyComponent<SoftwareUpdateModalProps>(
  async () => (await import('./SoftwareUpdateModal')).SoftwareUpdateModal,
)

/** Gives the call that opens the wizard, which outlives the calling screen. */
export function useUpdateWizard() {
  const [open] = useBusyDialog(SoftwareUpdateModal)
  return open
}
