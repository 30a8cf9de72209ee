import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { TableArea } from '@/design/components/page/PageContainer'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { RefreshButton } from '@/design/foundation/buttons/RefreshButton'
import { Div } from '@/design/foundation/styling/primitives'
import { Table } from '@/design/foundation/table/Table'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { fetchClearedAlarms } from '@/unit/alarms/alarmLog'
import { requireAnswer } from '@/unit/site/absentUnits'
import { perLogin } from '@/unit/wire/loginNumber'

/** After the running number: the names that the file gives its columns, and our titles. */
const COLUMNS = {
  unitaddress: 't676',
  devicename: 't4',
  alarmtype: 't7',
  alarmsetting: 't205',
  currentvalue: 't133',
  occurred: 't8',
  cleared: 't11',
  acknowledge: 't306',
}

const PAGINATION = { pageSize: 20 }

/** Writing the log is hard work for the unit: it is asked once for each login, and on request. */
const log = perLogin(() => ({ wasRead: false }))

/** The login unit's own log of all cleared alarms. */
export function ClearedAlarmsPage() {
  const { t } = useTranslation()
  const theme = useTheme()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const [skipsFirstRead] = useState(() => log().wasRead)
  const { data, error, isRefreshing, refresh } = usePoll(
    user && ['clearedAlarms', user, url],
    (key) => requireAnswer(key[2]).then(() => fetchClearedAlarms(key)),
    {
      skipsFirstRead,
      skipsRetries: true,
      onAnswer() {
        log().wasRead = true
      },
    },
  )

  const isReading = isRefreshing || (!data && !error)
  const hasRows = Boolean(data?.length)
  const columns = [
    { dataIndex: '#', title: '#' },
    ...Object.entries(COLUMNS).map(([dataIndex, title]) => ({ dataIndex, title: t(title) })),
  ]
  const refreshButton = <RefreshButton isReading={isReading} onClick={refresh} />
  const padding = spacingPx(theme).sm

  return (
    <Div display="flex" flexDirection="column" height="100%" style={{ isolation: 'isolate' }}>
      <CommandBar farItems={[{ key: 'refresh', onRender: () => refreshButton }]} />
      {hasRows && Boolean(error) && <StaleWarning>{t('t4100')}</StaleWarning>}
      <TableArea bg={theme.palette.common.white}>
        <Table
          testId="cleared-alarms-table"
          columns={columns}
          dataSource={data}
          pagination={PAGINATION}
          minWidth={960}
          styles={{ root: { overflow: 'auto' }, th: { px: padding }, td: { padding } }}
        />
        {!hasRows && !isReading && (
          <ContentEmpty title={error ? t('t900') : t('t901', { data: t('t4904') })} />
        )}
        {!hasRows && isReading && <SpinnerOverlay transparent />}
      </TableArea>
    </Div>
  )
}
