/*
 * Shows a view with live values and lets the user move between the views of the storage and their
 * sub-views. CanvasViewer finds the view and lays out the warnings, the drawing and the selector
 * bar. LiveView loads the drawing, feeds its labels and offers text size, zoom and the switch to
 * the list. What the user changes here, such as the text size, touches only a copy of the rules.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import type { View } from '@/unit/graphics/model/View'
import { copyRules } from '@/unit/graphics/points/pointRules'
import { GraphicViewerProvider } from '../../core/viewer/GraphicViewerProvider'
import { GRAPH_EDIT_KEY, useViewerSelection } from '../../core/viewer/useViewerSelection'
import { ZoomControls } from '../../core/viewer/ZoomControls'
import { UnreadUnitsWarning } from '../frame/UnreadUnitsWarning'
import { useGraphicFetchViewer } from '../viewer/GraphicFetchViewProvider'
import { ModeToggle } from '../viewer/ModeToggle'
import { NoView } from '../viewer/NoView'
import { UnreadStorageWarning } from '../viewer/UnreadStorageWarning'
import { drawingKeyOf } from '../viewer/useUnitView'
import { ViewSelectorBar } from '../viewer/ViewSelectorBar'
import { CanvasDetailsPanel } from './CanvasDetailsPanel'
import { GraphicViewerLayout } from './GraphicViewerLayout'
import { ToolButton, Toolbar } from './toolbarParts'
import { useDiagram } from './useDiagram'
import { useLiveLabels } from './useLiveLabels'

/** Unlike the node graph's viewer it offers the sub-views, and not the unit's files. */
export function CanvasViewer() {
  const { storage, view: provided, viewId, unreadUnits, retryUnits } = useGraphicFetchViewer()
  const views = levelByLevel(storage?.getViews() ?? [])
  // The view from the provider comes first; otherwise the id is looked up among all levels, so the
  // address may name a sub-view too.
  const view = provided ?? views.find(({ id }) => id === viewId)
  return (
    <Div display="flex" flexDirection="column" height="100%">
      <UnreadUnitsWarning units={unreadUnits} onRetry={retryUnits} />
      {view && <UnreadStorageWarning />}
      <Div position="relative" flex={1} minHeight={0}>
        <GraphicViewerProvider key={view ? drawingKeyOf(view) : viewId}>
          {view ? <LiveView view={view} /> : <NoView />}
        </GraphicViewerProvider>
      </Div>
      <ViewSelectorBar views={views} currentId={viewId} />
    </Div>
  )
}

/**
 * Lists a whole level before the next one. For views A and B, where A holds A1 and A1 holds A2,
 * the result is A, B, A1, A2. The recursion ends at the first level without views.
 */
function levelByLevel(views: readonly View[]): View[] {
  if (views.length === 0) return []
  return [...views, ...levelByLevel(views.flatMap(({ subViews }) => subViews))]
}

/**
 * The provider around it has a key made from the view, so a different key mounts this anew and
 * takes a fresh copy of the rules. Within one mount the copy stays the same.
 */
function LiveView({ view }: { view: View }) {
  const diagram = useDiagram(view.xml, false)
  const { graph } = diagram
  // The text sizes are stepped in a copy: the storage would write them with any other change.
  const [rules] = useState(() => copyRules(view).getRules())
  // Gets the same rules that the font buttons change, so the labels and the buttons work on one
  // set.
  const live = useLiveLabels(graph, rules, { isEditMode: false })
  return (
    <GraphicViewerLayout
      {...{ diagram, live }}
      toolbar={
        <Toolbar>
          <FontSizeButtons fontHandler={(isLarger) => graph?.changeFontSize(isLarger, rules)} />
          <ZoomControls {...diagram} />
          <Div mx="8px">
            <ModeToggle />
          </Div>
        </Toolbar>
      }
      panel={graph && <CanvasDetailsPanel {...{ graph, view, live }} />}
    />
  )
}

/**
 * The buttons make sense only on the drawing, so they are left out in list mode.
 */
function FontSizeButtons({ fontHandler }: { fontHandler: (isLarger: boolean) => void }) {
  const { t } = useTranslation()
  // Without an argument the hook still reads the mode, since the id of the view matters only when
  // setting it.
  if (useViewerSelection().selection !== GRAPH_EDIT_KEY) return null
  return (
    <>
      <ToolButton
        label={t('t4910')}
        glyph={ICON.FONT_SIZE_DOWN}
        onClick={() => fontHandler(false)}
      />
      <ToolButton label={t('t4911')} glyph={ICON.FONT_SIZE_UP} onClick={() => fontHandler(true)} />
    </>
  )
}
