import { useTranslation } from 'react-i18next'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { RefreshButton } from '@/design/foundation/buttons/RefreshButton'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { Table } from '@/design/foundation/table/Table'
import { useModal } from '@/runtime/modals/useModal'
import { PageContentContainer } from '@/runtime/page/PageContentContainer'
import { UnitLine } from '@/runtime/page/UnitLine'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { requireAnswer } from '@/unit/site/absentUnits'
import { fetchCurrentSoftwareVersions } from '@/unit/updates/installedSoftware'
import { SoftwareRollbackModal } from './SoftwareRollbackModal'

/** The login unit's software, and the versions that a rollback would restore. */
export function SoftwareRollbackPage() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const [loginUnit] = useUnit().units
  const { data, error, isRefreshing, refresh } = usePoll(
    user && ['softwareRollback', user, url],
    (key) => requireAnswer(key[2]).then(() => fetchCurrentSoftwareVersions(key)),
    { skipsRetries: true },
  )
  const [openRollback] = useModal(SoftwareRollbackModal, { user })
  const isLoading = !data && !error
  const isReading = isLoading || isRefreshing

  const refreshButton = (
    <RefreshButton isReading={isRefreshing} disabled={isReading} onClick={refresh} />
  )
  return (
    <PageContentContainer>
      <Div display="flex" flexDirection="column" height="100%">
        <UnitLine unit={loginUnit} />
        <CommandBar
          testId="softwareRollbackPage-commandbar"
          items={[
            {
              key: 'rollback',
              text: t('t911'),
              iconProps: { glyph: ICON.REFRESH, rotate: 180 },
              disabled: isReading || Boolean(error),
              onClick: openRollback,
            },
          ]}
          farItems={[{ key: 'refresh', onRender: () => refreshButton }]}
        />
        <Div position="relative" flex="1" minHeight={0} overflow="auto">
          <Table
            testId="software-rollback-table"
            rowKey="software"
            pagination={false}
            // After a failed read the former versions may be those from before a rollback.
            dataSource={error ? undefined : data}
            columns={[
              { title: t('t910'), dataIndex: 'software' },
              { title: t('t909'), dataIndex: 'version' },
              { title: t('t908'), dataIndex: 'rollbackversion' },
            ]}
            emptyPlaceholder={
              !isLoading && (
                <TitledEmptyState title={error ? t('t900') : t('t901', { data: t('t4901') })} />
              )
            }
          />
          {isLoading && <SpinnerOverlay transparent />}
        </Div>
      </Div>
    </PageContentContainer>
  )
}
