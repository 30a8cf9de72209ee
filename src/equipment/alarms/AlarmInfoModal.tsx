/*
 * Shows the details of one alarm, acknowledges it on request and leads to the equipment it belongs
 * to. A poll looks up that equipment from the alarm's device name and address, and its answer
 * unlocks the button for the status page. Acknowledging runs as a user command; on success it is
 * remembered here, reported to the parent and followed by a new lookup. The details are drawn from
 * the alarm record as passed in, with listFields choosing the texts and a table holding the
 * routing.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { styled } from '@/design/foundation/styling/styled'
import { Table } from '@/design/foundation/table/Table'
import { toArray } from '@/lib/lists'
import { EMPTY_VALUE } from '@/lib/text'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { ActionDialog } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useReachedUnit } from '@/runtime/site/useReachedUnit'
import { findAlarmDevice } from '@/unit/alarms/alarmDevice'
import { type AlarmRecord, ackUnitAlarm } from '@/unit/alarms/alarms'
import type { UnitRecord } from '@/unit/site/unitRecord'

interface AlarmInfoModalProps extends ModalProps {
  alarm: AlarmRecord
  /** The unit that holds the alarm. */
  unit: UnitRecord
  /** After the alarm has been acknowledged. */
  onRefresh: () => void
}

export function AlarmInfoModal(props: AlarmInfoModalProps) {
  const { isOpen, onClose, alarm, onRefresh } = props
  const unit = useReachedUnit(props.unit)
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  // Two separate flags: this one governs acknowledging, the next one the way to the status page.
  const canWrite = useFeatureFlag('AlarmManagementWrite')
  const hasEquipment = useFeatureFlag('Equipment')
  // The alarm passed in may still carry its old acked_state after a success, so this flag is what
  // keeps the button from being pressed a second time.
  const [isAcknowledged, setAcknowledged] = useState(false)

  // The lookup takes its inputs from the key and not from the surrounding scope, so an answer
  // belongs to the unit, user and device it was asked for.
  const search = usePoll(
    user && ['alarm device', url, unit, user, { deviceName: alarm.deviceName, addr: alarm.addr }],
    ([, url, unit, user, device]) => findAlarmDevice(url, unit, user, device),
    { skipsRetries: true },
  )
  // Covers a repeated lookup as well as the time before the first answer. An error ends the first
  // search, which would otherwise seem to run on without data.
  const isSearching = search.isRefreshing || (search.data === undefined && !search.error)
  // Empty during a search, after an error and when nothing was found, so the button needs only
  // this one test. An id found earlier is held back too while the lookup is repeated.
  const equipmentId = (!isSearching && !search.error && search.data) || ''

  // A failure is shown by the alert that reads acknowledge.error, so the usual notice is turned
  // off. The notice after leaving uses the same text.
  const acknowledge = useUserCommand(() => ackUnitAlarm(url, unit, alarm, user), {
    failureNotice: false,
    noticeAfterLeaving: 't958',
    // The local flag is set first, so the button stays disabled whatever the parent does with its
    // refresh. The result of the new lookup is not awaited.
    onSuccess() {
      setAcknowledged(true)
      onRefresh()
      void search.refresh()
    },
  })
  const isBusy = acknowledge.isRunning

  return (
    <ActionDialog
      {...{ isOpen, onClose, isBusy }}
      testId="alarm-info-modal"
      glyph={ICON.INFO_CIRCLE}
      title={t('t165')}
      width={500}
      buttons={[
        { variant: 'secondary', children: t('t108'), disabled: isBusy, onClick: onClose },
        {
          variant: 'secondary',
          children: t(isSearching ? 't369' : 't3000'),
          disabled: !equipmentId || !hasEquipment,
          toolTip: { message: !isSearching && !equipmentId && t('t376') },
          // The id is not empty here, since the button is disabled without one.
          onClick: () => void navigate(routes.pages.equipment.showStatus(equipmentId)),
        },
        {
          variant: 'primary',
          children: t('t14'),
          isWorking: isBusy,
          disabled: !canWrite || alarm.acked_state === '1' || isBusy || isAcknowledged,
          toolTip: { message: !canWrite && t('t3213') },
          onClick: () => void acknowledge.run(),
        },
      ]}
    >
      {isAcknowledged && <Alert type="success" closable message={t('t957')} />}
      {Boolean(acknowledge.error) && <Alert type="error" closable message={t('t958')} />}
      <AlarmDetails alarm={alarm} />
    </ActionDialog>
  )
}

/**
 * Purely a display of the record: a new acknowledgement shows here only once the parent passes a
 * newer alarm.
 */
function AlarmDetails({ alarm }: { alarm: AlarmRecord }) {
  const { t } = useTranslation()
  // A row needs both a name and a status, so entries that lack either are left out, and the table
  // may end up empty.
  const routing = toArray(alarm.routing).filter(({ name, status }) => name && status)
  return (
    <>
      <Fields>
        {listFields(alarm).map(([label, text]) => (
          <div key={label}>
            <dt>{t(label)}</dt>
            <dd>{text?.trim() || EMPTY_VALUE}</dd>
          </div>
        ))}
      </Fields>
      <Routing>
        <Table
          pagination={false}
          dataSource={routing}
          columns={[
            { title: t('t76'), dataIndex: 'name', width: '50%' },
            { title: t('t42'), dataIndex: 'status' },
          ]}
        />
      </Routing>
    </>
  )
}

/**
 * Pairs each label key with its text, in the order of display. AlarmDetails uses the label as the
 * React key, so no label may occur twice. Absent values need no care here: a missing date and time
 * join to a single space, which is trimmed there and replaced by EMPTY_VALUE. The clearing time is
 * left empty until cleared_state is '1', even if the record already holds a date.
 */
function listFields(alarm: AlarmRecord): [label: string, text: string | undefined][] {
  return [
    ['t132', alarm.name],
    ['t35', alarm.deviceName],
    ['t57', alarm.addr],
    ['t163', alarm.setting],
    ['t133', alarm.current_value],
    ['t8', [alarm.occurDate, alarm.occurTime].join(' ')],
    ['t11', alarm.cleared_state === '1' ? [alarm.clearDate, alarm.clearTime].join(' ') : ''],
    ['t304', alarm.action],
    ['t305', alarm.action_number],
  ]
}

// A long text wraps: the list cuts it short, so this is where it is read.
const Fields = styled('dl')`
  display: grid;
  grid-template-columns: repeat(2, minmax(0, 1fr));
  gap: ${({ theme }) => theme.spacing.sm}px;
  margin: 0;
  overflow-wrap: anywhere;
  dt {
    color: ${({ theme }) => theme.palette.text.secondary};
    font-size: ${({ theme }) => theme.typography.label.fontSize};
  }
  dd {
    margin: 0;
    font-weight: bold;
  }
`

/**
 * A long routing table scrolls within 200px and does not stretch the dialog.
 */
const Routing = styled('div')`
  max-height: 200px;
  margin-top: ${({ theme }) => theme.spacing.md}px;
  overflow: auto;
`
