/*
 * Shows one device's alarms in a table and lets the user tick active ones to acknowledge them. The
 * address's query chooses between active and cleared alarms, so a click on a tab only navigates,
 * and the list follows from the new query. Ticks are held as references and cut down on each
 * render to the rows that can still be ticked. What is left goes to the acknowledge dialog, whose
 * callback drops the ticks and reads the list again.
 */
import type { TFunction } from 'i18next'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { Table } from '@/design/foundation/table/Table'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { EMPTY_VALUE } from '@/lib/text'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { useQueryParams } from '@/runtime/hooks/useQueryParams'
import { useModal } from '@/runtime/modals/useModal'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { Redirect } from '@/runtime/routing/useRedirect'
import { type AlarmRecord, AlarmState } from '@/unit/alarms/alarms'
import { toSiteRef } from '@/unit/alarms/siteRefs'
import { FILTER_KEY_ALARM_TYPE } from '@/unit/devices/enumerations'
import { AlarmAcknowledgeModal } from '../alarms/AlarmAcknowledgeModal'
import { DeviceFrame, FillingCard } from './DeviceFrame'
import { type DeviceViewProps, useDeviceAlarms } from './useDeviceAlarms'

/** The device's active alarms, which can be acknowledged here, or its cleared ones. */
export function EquipmentAlarmsTab(props: DeviceViewProps) {
  const wanted = useQueryParams().get(FILTER_KEY_ALARM_TYPE)
  // Anything but the cleared state, a missing parameter included, counts as active. The redirect
  // below writes that choice into the address, after which wanted equals state and no further
  // redirect is rendered.
  const state = wanted === AlarmState.CLEARED ? AlarmState.CLEARED : AlarmState.ACTIVE
  return (
    <DeviceFrame device={props.device} hasCards>
      {wanted !== state && <Redirect to={toQuery(state)} />}
      <AlarmCard {...props} state={state} />
    </DeviceFrame>
  )
}

function AlarmCard({ state, ...props }: DeviceViewProps & { state: AlarmState }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const isNarrow = useIsSmallScreen()
  const mayWrite = useFeatureFlag('AlarmManagementWrite')
  const { data: alarms, error, isRefreshing, refresh } = useDeviceAlarms(props, state)

  // By reference and not by position: a new alarm moves the rows.
  const refOf = ({ ref, unitNumber }: AlarmRecord) =>
    toSiteRef(unitNumber || (props.device.host ?? ''), ref)
  // Acknowledged alarms stand in the active list too but cannot be ticked, and in the cleared list
  // no row can.
  const canTick = (alarm: AlarmRecord) => state === AlarmState.ACTIVE && alarm.acked_state !== '1'
  const [ticked, setTicked] = useState<string[]>([])
  const tickable = alarms?.filter(canTick).map(refOf) ?? []
  // Drops ticks whose alarm has gone or has been acknowledged meanwhile: with a and b ticked and
  // only b still tickable, b remains.
  const selected = ticked.filter((ref) => tickable.includes(ref))
  // Setting state during a render is sound only because the condition ends it: in the next render
  // both lists have the same length. While alarms is undefined nothing is tickable, so the ticks
  // fall away then too.
  if (selected.length < ticked.length) setTicked(selected)

  const [openAcknowledge] = useModal(AlarmAcknowledgeModal, {
    activeAlarmsRefs: selected,
    // The ticks go at once and do not wait for the new list, since the old one still offers the
    // same alarms as tickable.
    onRefresh() {
      setTicked([])
      void refresh()
    },
  })

  // Replacing the history entry keeps switches between the lists out of the browser's history, so
  // Back does not step through them.
  const tabs = (
    <Tabs
      value={state}
      onChange={(state) => void navigate(toQuery(state), { replace: true })}
      styles={{ root: { borderBottom: 'none' } }}
    >
      <Tab value={AlarmState.ACTIVE} tab={`${t('t129')}/${t('t191')}`} />
      <Tab value={AlarmState.CLEARED} tab={t('t1')} />
    </Tabs>
  )
  // Without the write flag the button stays in view but is disabled, and its tooltip shows t3213
  // in place of the button's own text.
  const acknowledge = {
    key: 'acknowledge',
    text: t('t3187'),
    iconOnly: true,
    iconProps: { glyph: ICON.CLEAR_ALARM },
    tooltipProps: { placement: 'left', message: t(mayWrite ? 't3187' : 't3213') } as const,
    disabled: !mayWrite || selected.length === 0,
    keepsFocus: true,
    onClick: openAcknowledge,
  }
  // Stands in for the rows of an empty table. A failed read comes first, even if an empty list was
  // read before it; then an empty answer; and before any answer there is a spinner.
  const placeholder = (
    <Div display="flex" justifyContent="center" py="48px">
      {alarms || error ? (
        <TitledEmptyState title={t(error ? 't900' : 't783')} />
      ) : (
        <Spinner size={SpinnerSize.small} />
      )}
    </Div>
  )

  // If a read fails while there are rows, a warning stands above them; without rows the
  // placeholder reports the failure. The overlay of a refresh lets clicks through, so rows can be
  // ticked meanwhile.
  return (
    <FillingCard $minHeight={200}>
      <CommandBar
        items={[{ key: 'tabs', onRender: () => tabs }]}
        farItems={[acknowledge]}
        styles={{ leftSide: { flex: '1 1 100%', alignItems: 'flex-end' } }}
      />
      {Boolean(error && alarms?.length) && <StaleWarning>{t('t4100')}</StaleWarning>}
      <Div position="relative" flex="1 1 0" minHeight={0}>
        <Table<AlarmRecord>
          testId="device-alarms"
          columns={useMemo(() => getEquipmentAlarmColumns(t, isNarrow), [t, isNarrow])}
          dataSource={alarms}
          rowKey={refOf}
          pagination={false}
          emptyPlaceholder={placeholder}
          rowSelection={{
            selectedRowKeys: selected,
            onChange: (refs: string[]) => setTicked(refs),
            getCheckboxProps: (alarm) => ({ disabled: !canTick(alarm) }),
          }}
        />
        {isRefreshing && alarms && <SpinnerOverlay transparent style={{ pointerEvents: 'none' }} />}
      </Div>
    </FillingCard>
  )
}

/**
 * A target that is only a query keeps the router on the current path, and so on this device, but
 * replaces the whole query.
 */
function toQuery(state: AlarmState) {
  return `?${FILTER_KEY_ALARM_TYPE}=${state}`
}

function getEquipmentAlarmColumns(t: TFunction, isNarrow: boolean) {
  const column = (
    titleKey: string,
    width: string,
    ...fields: Exclude<keyof AlarmRecord, 'routing'>[]
  ): TableColumnConfig<AlarmRecord> => ({
    key: titleKey,
    title: t(titleKey),
    width,
    ellipsis: true,
    // An empty field becomes an empty array, which flatMap drops. An alarm with occurDate but no
    // occurTime therefore shows the date without a trailing space, and one with neither shows
    // EMPTY_VALUE.
    render: (_: undefined, alarm: AlarmRecord) =>
      fields.flatMap((field) => alarm[field] || []).join(' ') || EMPTY_VALUE,
  })
  if (isNarrow) return [column('t7', '40%', 'name'), column('t8', '50%', 'occurDate', 'occurTime')]
  return [
    column('t7', '15%', 'name'),
    column('t8', '15%', 'occurDate', 'occurTime'),
    column('t205', '30%', 'setting'),
    column('t133', '15%', 'current_value'),
    column('t9', '20%', 'acknowledgement'),
  ]
}
