/*
 * Feeds the acknowledge dialog with the alarm references that useCurrentAlarmRefs collects.
 */
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { AlarmAcknowledgeModal } from './AlarmAcknowledgeModal'
import { useCurrentAlarmRefs } from './useCurrentAlarmRefs'

export function AcknowledgeAllAlarmsModal(props: ModalProps & { onRefresh: () => void }) {
  const { pollers, refs, unreadUnits } = useCurrentAlarmRefs('acknowledge')
  // Until refs exists, the dialog gets an empty list and counts as loading, which disables its
  // buttons so that the empty list cannot be confirmed.
  return (
    <>
      {pollers}
      <AlarmAcknowledgeModal
        {...props}
        unreadUnits={unreadUnits}
        isAllAlarmsAck
        isLoading={!refs}
        activeAlarmsRefs={refs?.active ?? []}
      />
    </>
  )
}
