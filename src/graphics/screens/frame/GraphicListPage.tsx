/*
 * Stacks the panel of remote views above that of local ones; while the flag 'LocalGraphicView' is
 * off, the local panel is not mounted at all, so none of its hooks run.
 */
import { ColumnPageContainer } from '@/design/components/page/PageContainer'
import { Div } from '@/design/foundation/styling/primitives'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { RemoteViewPanel } from '../list/RemoteViewPanel'
import { LocalViewListPanel } from '../local/LocalViewListPanel'

export function GraphicListPage() {
  const hasLocalViews = useFeatureFlag('LocalGraphicView')
  return (
    <ColumnPageContainer testId="graphic-view">
      <Div testId="graphic-remote-view" flex="none">
        <RemoteViewPanel />
      </Div>
      {hasLocalViews && (
        <Div testId="graphic-local-view" flex="none" mt="32px">
          <LocalViewListPanel />
        </Div>
      )}
    </ColumnPageContainer>
  )
}
