/*
 * Puts the unit's network settings and, for refrigeration, the gateways on one scrolling page. The
 * polled list and the last one read both come from the caller. Choosing a page only stores it in
 * the layout provider, and edits of the list go through the poll's `mutate`.
 */
import { useTranslation } from 'react-i18next'
import { ConfigurationPageSelect } from '@/configuration/list/selectors'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { ScanTableListIndex } from '@/unit/layout/enumerations'
import { hasSkipQD300 } from '@/unit/layout/gateways'
import type { WizardList } from '@/unit/menus/wizardList'
import type { WizardListPoll } from '../../lists/useWizardTable'
import { LayoutFlowTitle } from '../../window/LayoutFlowTitle'
import { flowOf } from '../flows'
import { useRefriglayout } from '../RefrigLayoutProvider'
import { GatewaySection } from './GatewaySection'
import { NetworkList } from './NetworkList'

interface NetworkStepProps {
  /**
   * As long as this is undefined the gateways are left out, because their section needs it to
   * address its own list.
   */
  networkTableAddress: string | undefined
  /**
   * Feeds the list of settings alone. The page select and the gateways hang on `lastList`, so
   * changing the page does not make them vanish and lose their state while the new page loads.
   */
  poll: WizardListPoll
  /** The page that was read last, also while the chosen one is on its way. */
  lastList: WizardList | undefined
}

/** The unit's settings for its scan, and the gateways to use. Every change is written at once. */
export function NetworkStep({ networkTableAddress: address, poll, lastList }: NetworkStepProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { isHvac, page, update } = useRefriglayout()
  const { sm, lg } = spacingPx(theme)
  const line = `1px solid ${theme.palette.divider}`

  // The page select is left out if `multipage` is the text '0'; a numeric 0 would not match. The
  // gateways appear only if four things hold: there is an address, a list has been read, the
  // layout is not HVAC, and `hasSkipQD300` finds nothing in the lines of that list.
  return (
    <Div flex="1 1 0" overflowY="auto">
      <Alert type="warning" message={t('t3354')} styles={{ root: { mb: sm } }} />
      <LayoutFlowTitle
        title={t('t3355')}
        subTitle={t('t3356')}
        helpText={t(flowOf(isHvac).texts.networkHelp)}
      />
      <Div borderTop={line} mb={lg}>
        {lastList && lastList.multipage !== '0' && (
          <Div borderLeft={line}>
            <ConfigurationPageSelect
              isFullWidth
              multipage={lastList.multipage}
              selectedPage={page}
              onPageChange={(page) => update({ page })}
            />
          </Div>
        )}
        <PollDisplay poll={poll} emptyText={t('t3402')} isEmpty={({ lines }) => lines.length === 0}>
          {({ lines }) => (
            <NetworkList
              lines={lines}
              menuId={`${address}-${ScanTableListIndex.NETWORK}`}
              mutate={poll.mutate}
            />
          )}
        </PollDisplay>
      </Div>
      {address && lastList && !isHvac && !hasSkipQD300(lastList.lines) && (
        <GatewaySection tableAddress={address} />
      )}
    </Div>
  )
}
