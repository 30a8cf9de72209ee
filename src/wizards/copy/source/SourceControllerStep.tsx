/*
 * Draws the wizard step in which the user picks the source controller, working entirely from what
 * useSourceController hands over. While there is no source, the poll display receives the error
 * and the retry. Once there is one, the list stays on screen, with a failure shown as an alert
 * above it and running work as an overlay on it. The rows get the hook's save and loadFile, so
 * whatever a row starts comes back here as a busy flag, an error or a changed source.
 */
import { useTranslation } from 'react-i18next'
import { ConfigurationListItem } from '@/configuration/rows/ConfigurationListItem'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { Div } from '@/design/foundation/styling/primitives'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { getListItemTestKey } from '@/unit/menus/listRules'
import { FailureAlert } from '../FailureAlert'
import { useButtonLocks } from '../RefrigCopyProvider'
import { StepContent, StepPage, type StepProps } from '../StepPage'
import { useSourceController } from './useSourceController'

export function SourceControllerStep({ table }: StepProps) {
  const { t } = useTranslation()
  const { source, error, isBusy, retry, ...controller } = useSourceController(table)
  // Next stays locked for as long as the hook reports an error, not just while work is running.
  useButtonLocks({ isNextLocked: isBusy || Boolean(error) })

  function drawList(items: readonly ConfigurationItem[]) {
    // A single item with a non-empty listdata is enough to draw the whole list. An empty array, or
    // items that all lack choices, gives the empty state.
    if (!items.some(({ listdata }) => listdata?.length)) {
      return (
        <Div testId="online-not-available" height="100%">
          <TitledEmptyState title={t('t3490')} />
        </Div>
      )
    }
    const menuId = `${table.tableAddress}-${CopyWizardStep.SOURCE_CONTROLLER}`
    return items.map((item, position) => (
      <ConfigurationListItem
        key={position}
        item={item}
        list={{ unit: table.unit, menuId, items }}
        htmlId={getListItemTestKey(item, position)}
        isEditable
        isAuthorized
        isWizards
        isCopyWizard
        isCopyControllerSelected={source?.selectedDeviceBpidx !== undefined}
        isCopyControllerLoading={controller.isControllerLoading}
        isCopyLoading={isBusy}
        isStale={controller.isLoadingConfigFile}
        handleBrowse={controller.loadFile}
        onSave={controller.save}
      />
    ))
  }

  return (
    <StepPage testId="source-controller-div" warning="t3394" title="t3387" subTitle="t3395">
      {source && Boolean(error) && <FailureAlert text="t3453" onRetry={retry} />}
      <StepContent>
        <PollDisplay
          poll={{
            data: source?.items,
            error: !source && error,
            isRefreshing: false,
            refresh: retry,
          }}
        >
          {drawList}
        </PollDisplay>
        {source && isBusy && <SpinnerOverlay transparent />}
      </StepContent>
    </StepPage>
  )
}
