/*
 * Exports the alarm lists and the full log that the user marks. The references behind the lists
 * come from useCurrentAlarmRefs, and the controls stay disabled until they are there. exportMarked
 * describes its result as an Outcome, which the dialog shows as an alert, and onFailure turns a
 * failed run into one as well. While no outcome is shown, the alert's place goes to a warning
 * about units that could not be read.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CheckLine } from '@/design/components/fields/CheckLine'
import { Alert, type AlertType } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { saveFile } from '@/lib/saveFile'
import { ActionDialog } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { exportAlarmHistory, exportAlarmsCsv } from '@/unit/alarms/alarmExports'
import { AlarmState } from '@/unit/alarms/alarms'
import type { AlarmRefs } from '@/unit/alarms/siteRefs'
import { useCurrentAlarmRefs } from './useCurrentAlarmRefs'

/**
 * Stands beside the alarm states in the marks but has no list of references, so code that looks up
 * refs by name has to leave it out.
 */
const FULL_LOG = 'clearedFullLogs'

const CHOICES = [
  [AlarmState.ACTIVE, 't0'],
  [AlarmState.ACKED, 't191'],
  [AlarmState.CLEARED, 't1'],
  [FULL_LOG, 't3799'],
] as const

/**
 * A missing key counts as not marked, so the dialog starts with an empty record.
 */
type Marks = Partial<Record<(typeof CHOICES)[number][0], boolean>>

interface Outcome {
  type: AlertType
  message: string
}

export function AlarmExportModal({ isOpen, onClose }: ModalProps) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units } = useUnit()
  const { pollers, refs, unreadUnits } = useCurrentAlarmRefs('export')
  const [marks, setMarks] = useState<Marks>({})
  const [outcome, setOutcome] = useState<Outcome>()
  const unread = unreadUnits.join(', ')

  async function exportMarked(alarmRefs: AlarmRefs): Promise<Outcome> {
    // Splits the log from the states, since only the states are handed to the CSV export.
    const { [FULL_LOG]: wantsLog, ...lists } = marks
    const wantsLists = Object.values(lists).includes(true)
    // Returned and not thrown, so it reaches setOutcome through onSuccess with its own message and
    // not the general failure text.
    if (!wantsLists && !wantsLog) return { type: 'error', message: t('t1007') }

    setOutcome(undefined)
    if (wantsLists)
      await exportAlarmsCsv({ ...lists, alarmRefs, user, units, xmlBackendURL: url, t })
    // The two exports run one after the other: if the lists fail, the log is not requested.
    if (wantsLog) saveFile(await exportAlarmHistory(url, user), 'alarm_history_export.csv')
    // Unread units make only the lists incomplete. An export of the log alone reports success even
    // when some units did not answer.
    return wantsLists && unread
      ? { type: 'warning', message: t('t4342', { units: unread }) }
      : { type: 'success', message: t('t1006') }
  }
  const { run, isRunning } = useUserCommand(exportMarked, {
    onSuccess: setOutcome,
    // The failure appears inside the dialog, where the marks are still set for another try.
    onFailure: () => setOutcome({ type: 'error', message: t('t1005') }),
    failureNotice: false,
    noticeAfterLeaving: 't1005',
  })

  // Also tells the compiler that refs exists whenever this is false; the check boxes below rely on
  // that when they read refs[name].
  const isWorking = isRunning || !refs
  return (
    <ActionDialog
      {...{ isOpen, onClose }}
      testId="alarm-export-modal"
      glyph={ICON.ALARM_URGENT}
      title={t('t313')}
      description={t('t318')}
      width={480}
      isBusy={isRunning}
      buttons={[
        { variant: 'secondary', children: t('t45'), disabled: isWorking, onClick: onClose },
        {
          variant: 'primary',
          children: t('t44'),
          isWorking,
          disabled: isWorking,
          // The references are fixed at the press, so a later poll does not change an export that
          // is already running.
          onClick: () => refs && void run(refs),
        },
      ]}
    >
      {pollers}
      {outcome && <Alert {...outcome} closable onClose={() => setOutcome(undefined)} />}
      {!outcome && unread && <Alert type="warning" message={t('t4110', { units: unread })} />}
      {CHOICES.map(([name, label]) => (
        <CheckLine
          key={name}
          name={name}
          label={t(label)}
          checked={marks[name] ?? false}
          disabled={isWorking || (name !== FULL_LOG && refs[name].length === 0)}
          onChange={(isMarked) => setMarks({ ...marks, [name]: isMarked })}
        />
      ))}
    </ActionDialog>
  )
}
