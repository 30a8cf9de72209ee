/*
 * Asks for confirmation and acknowledges the given alarms in one user command. The command yields
 * the references that went through; the others are kept in missedRefs, from which the dialog names
 * the units that failed. A run without misses closes the dialog, and after any other run a new
 * press sends the references the parent passes at that moment.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { P } from '@/design/foundation/styling/primitives'
import { useNotices } from '@/runtime/hooks/useNotices'
import { ActionDialog } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { acknowledgeAlarms } from '@/unit/alarms/siteAlarms'
import { groupRefsByUnit } from '@/unit/alarms/siteRefs'
import { getUnitLabelText } from '@/unit/site/unitRecord'

interface AlarmAcknowledgeModalProps extends ModalProps {
  /** Site-wide references. */
  activeAlarmsRefs: readonly string[]
  /**
   * Disables both buttons and shows the confirm button as working, but does not mark the dialog
   * itself as busy.
   */
  isLoading?: boolean
  /**
   * Only chooses the title; which alarms are acknowledged depends on the references alone.
   */
  isAllAlarmsAck?: boolean
  /** The labels of the units whose alarms should be among the references, but are not. */
  unreadUnits?: readonly string[]
  /** After a run that acknowledged anything. */
  onRefresh: () => void
}

/** Stays open for another try until every alarm has gone through. */
export function AlarmAcknowledgeModal(props: AlarmAcknowledgeModalProps) {
  const { isOpen, onClose, activeAlarmsRefs, isLoading, unreadUnits = [], onRefresh } = props
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units } = useUnit()
  const { showSuccess, showWarning, showError } = useNotices()
  // Keeps the confirm button disabled after a complete run, for as long as the dialog is still
  // drawn.
  const [isDone, setDone] = useState(false)
  const [missedRefs, setMissedRefs] = useState<readonly string[]>([])
  const unread = unreadUnits.join(', ')

  // The arguments hold what was asked for: a late unit may answer during the run.
  const { run, isRunning } = useUserCommand(
    (refs: readonly string[], _unread: string) => acknowledgeAlarms(url, refs, user, units),
    {
      onSuccess(acknowledged, refs, unread) {
        const [count, total] = [acknowledged.length, refs.length]
        // Replaces the misses of the run before, so a retry that succeeds also clears the error
        // about the failed units.
        setMissedRefs(refs.filter((ref) => !acknowledged.includes(ref)))
        // With nothing acknowledged there is nothing to refresh, so this leaves before onRefresh.
        // The test on total lets an empty list pass: 0 of 0 counts as complete and closes the
        // dialog.
        if (count === 0 && total > 0) return showError('t1003', { title: 't17', seconds: 3 })
        onRefresh()
        // With 3 of 5 acknowledged, the parent has been refreshed but the dialog is neither done
        // nor closed, so the confirm button can be pressed again.
        if (count < total) return showWarning(t('t1004', { count, total }), { seconds: 3 })
        if (unread) showWarning(t('t4341', { units: unread }))
        else showSuccess('t1002', { title: 't3123' })
        // Reached with unread units too: they change the notice but do not hold the dialog open.
        setDone(true)
        onClose()
      },
    },
  )

  // Grouping by unit address makes a unit count as failed as soon as one of its alarms was missed,
  // and lists it once however many there were.
  const missed = groupRefsByUnit(missedRefs)
  const failed = units.filter(({ unit_addr }) => missed.has(unit_addr)).map(getUnitLabelText)
  const isWorking = isRunning || isLoading
  return (
    <ActionDialog
      {...{ isOpen, onClose }}
      testId="alarm-acknowledge-modal"
      glyph={ICON.CLEAR_ALARM}
      title={t(props.isAllAlarmsAck ? 't15' : 't3188')}
      width={440}
      isBusy={isRunning}
      buttons={[
        { variant: 'secondary', children: t('t45'), disabled: isWorking, onClick: onClose },
        {
          variant: 'primary',
          children: t('t44'),
          isWorking,
          disabled: isWorking || isDone,
          onClick: () => void run(activeAlarmsRefs, unread),
        },
      ]}
    >
      {unread && <Alert type="warning" message={t('t4340', { units: unread })} />}
      {failed.length > 0 && !isRunning && (
        <Alert type="error" message={t('t4370', { units: failed.join(', ') })} />
      )}
      <P m={0} textAlign="center">
        {t('t186')}
      </P>
    </ActionDialog>
  )
}
