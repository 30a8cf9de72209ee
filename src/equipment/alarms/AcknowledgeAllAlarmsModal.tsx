import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { AlarmAcknowledgeModal } from './AlarmAcknowledgeModal'
import { useCurrentAlarmRefs } from './useCurrentAlarmRefs'

export function AcknowledgeAllAlarmsModal(props: ModalProps & { onRefresh: () => void }) {
  const { units } = useUnit()
  const { pollers, refs, unreadUnits } = useCurrentAlarmRefs('acknowledge')
  return (
    <>
      {pollers}
      <AlarmAcknowledgeModal
        {...props}
        {...{ units, unreadUnits }}
        isAllAlarmsAck
        isLoading={!refs}
        activeAlarmsRefs={refs?.active ?? []}
      />
    </>
  )
}
