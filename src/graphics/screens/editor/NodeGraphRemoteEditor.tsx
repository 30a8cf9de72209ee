/*
 * Picks the editor for the view named in the route and connects it to the matching way of saving.
 * A view of the storage is edited through copied rules and saved as xml with those rules; a unit's
 * view file is edited directly and saved as a rebuilt file. Both use the same node graph editor
 * and differ in the copy, the rule made for a new point and the controls. Until a view is there, a
 * spinner or the canvas in its error state is shown.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useNotices } from '@/runtime/hooks/useNotices'
import { askBeforeClosing } from '@/runtime/routing/useLeaveGuard'
import { useUnit } from '@/runtime/site/UnitProvider'
import { ViewSource } from '@/unit/graphics/constants'
import type { EditedFile } from '@/unit/graphics/files/replaceFile'
import { UnitView } from '@/unit/graphics/files/unitView'
import { writeFlpDataPoints } from '@/unit/graphics/formats/containers'
import type { GraphNode } from '@/unit/graphics/model/graphNode'
import type { View } from '@/unit/graphics/model/View'
import { storeNodes } from '@/unit/graphics/nodes/storeNodes'
import {
  copyRules,
  createRuleForPoint,
  createUnitFileRuleForPoint,
} from '@/unit/graphics/points/pointRules'
import { rulesToUnitDataPoints } from '@/unit/graphics/points/rulePoints'
import type { ViewEdits } from '@/unit/graphics/storage/changeViews'
import { useFetchView } from '../../core/files/useFetchView'
import { NodeGraphEditorCanvas } from '../node-graph/NodeGraphEditorCanvas'
import { useConfirmation } from '../save/useConfirmation'
import { useGraphicFileSave } from '../save/useGraphicFileSave'
import { BackgroundButton, EditorControls } from './EditorControls'
import { NodeGraphEditor } from './NodeGraphEditor'

const WAITING = { root: { display: 'flex', height: 200, mt: '150px' } } as const

/** Edits a view of the storage, or a view file of the unit. */
export function NodeGraphRemoteEditor() {
  const { graphId } = useParams()
  const { loadError } = useUnit()
  const { view, opening, isLoading, fileLoading, onSaveView } = useFetchView(
    graphId,
    useConfirmation(),
  )

  // Tested first, since a `UnitView` would also pass the plain check below. The key gives another
  // view a fresh editor, because the state inside is set up once per mount.
  if (view instanceof UnitView) return <UnitViewEditor key={view.id} view={view} />
  // A new `opening` remounts the editor, so its rules are copied afresh from the view and earlier
  // edits are dropped.
  if (view) return <CloudViewEditor key={opening} {...{ view, onSaveView }} />
  // A load error of the units ends the waiting even if a loading flag is still set.
  if ((isLoading || fileLoading) && !loadError)
    return <Spinner size={SpinnerSize.small} styles={WAITING} />
  return <NodeGraphEditorCanvas isError />
}

interface CloudViewEditorProps {
  view: View
  onSaveView: (edits: ViewEdits) => Promise<{ succeeded: boolean }>
}

function CloudViewEditor({ view, onSaveView }: CloudViewEditorProps) {
  const { showSuccess } = useNotices()
  // Every write of the storage takes all views along, so edits reach this one only with its own save.
  const [copy] = useState(() => ({
    id: view.id,
    xml: view.xml,
    rules: copyRules(view),
  }))

  async function save(nodes: GraphNode[]) {
    // The nodes are stored against the view's own xml and rules, not the edited copy. The edited
    // rules go to the storage separately, in the call below.
    const xml = storeNodes(view.xml, view.rules.getRules(), nodes)
    // If the xml comes out empty, the rules are sent as an empty list too, so none are stored
    // without it.
    const { succeeded } = await askBeforeClosing(
      onSaveView({ xml, rules: xml ? copy.rules.getRules() : [] }),
    )
    // The result goes back to the canvas in both cases; the notice appears on success alone.
    if (succeeded) showSuccess('t3059')
    return succeeded
  }

  return (
    <NodeGraphEditor
      copy={copy}
      storedAs="cloud"
      viewSource={ViewSource.Scada_View}
      title={view.name}
      onNodeAdded={(point) => createRuleForPoint(copy, point)}
      onSave={save}
      renderControls={(controls) => (
        <EditorControls {...controls}>
          <BackgroundButton {...controls} />
        </EditorControls>
      )}
    />
  )
}

/** The view was read for this editor alone, and so is its own working copy. */
function UnitViewEditor({ view }: { view: UnitView }) {
  const { t } = useTranslation()
  const saveFile = useGraphicFileSave()
  // Made once per mount, so that each save from this editor is given the same file object.
  const [file] = useState<EditedFile>({ kind: 'flp', name: view.name, bytes: view.b64ByteArray })
  // A name such as `plant_flp` is refused: the text becomes the title of the save button, which
  // stays disabled.
  const saveRefusal = view.name.includes('_flp') ? t('t3886') : undefined

  // Called through `saveFile`, so it takes the rules as they are at that moment. The records are
  // made from them, the nodes and `view.unmatched`, then handed to the writer with the bytes of
  // the view.
  function build(nodes: GraphNode[]) {
    const records = rulesToUnitDataPoints({ rules: view.rules.getRules(), nodes }, view.unmatched)
    return writeFlpDataPoints(view.b64ByteArray, records)
  }

  return (
    <NodeGraphEditor
      copy={view}
      storedAs="flp"
      viewSource={view.source}
      title={view.name}
      onNodeAdded={(point) => createUnitFileRuleForPoint(view, point)}
      onSave={(nodes) => saveFile(file, () => build(nodes))}
      renderControls={(controls) => <EditorControls {...controls} saveRefusal={saveRefusal} />}
    />
  )
}
