/*
 * Edits a local graphic by joining the provider's opened file to the shared node graph editor. The
 * file's mappings become a working set of rules, which the editor changes in place. On saving,
 * these rules and the canvas nodes are turned back into records and built into a file.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { buildLocalGraphicFile } from '@/unit/graphics/files/localGraphic'
import type { GraphNode } from '@/unit/graphics/model/graphNode'
import {
  buildRules,
  createLocalRuleForPoint,
  dataPointsToLocalRules,
} from '@/unit/graphics/points/pointRules'
import { rulesToLocalFileDataPoints } from '@/unit/graphics/points/rulePoints'
import { GraphicLocalViewProvider, useLocalView } from '../../core/files/GraphicLocalViewProvider'
import { NodeGraphEditorCanvas } from '../node-graph/NodeGraphEditorCanvas'
import { useGraphicFileSave } from '../save/useGraphicFileSave'
import { EditorControls } from './EditorControls'
import { NodeGraphEditor } from './NodeGraphEditor'

/** Edits a graphic of the unit's own display. */
export function NodeGraphLocalEditor() {
  // The editor is a component of its own because `useLocalView` has to be called below the
  // provider.
  return (
    <GraphicLocalViewProvider renderMissing={(state) => <NodeGraphEditorCanvas {...state} />}>
      <Editor />
    </GraphicLocalViewProvider>
  )
}

function Editor() {
  const { file, opened, isHM60A, xml, mappings, points, unmatched } = useLocalView()
  const { t } = useTranslation()
  const saveFile = useGraphicFileSave({ usesLocalProbe: true })
  // The initialiser runs once per mount. Building the rules on each render would throw away the
  // edits made in them.
  const [copy] = useState(() => {
    const rules = buildRules(dataPointsToLocalRules(mappings, points, isHM60A))
    return { id: file.name, xml, rules }
  })

  // Reads the rules when it is called, so edits made up to then are included. `unmatched` goes
  // along into the records beside what the rules and nodes give.
  function build(nodes: GraphNode[]) {
    const rules = copy.rules.getRules()
    const records = rulesToLocalFileDataPoints({ rules, nodes }, isHM60A, unmatched)
    return buildLocalGraphicFile(opened, records, t)
  }

  return (
    <NodeGraphEditor
      copy={copy}
      isLocalView
      storedAs={file.kind}
      title={file.name}
      onNodeAdded={(point) => createLocalRuleForPoint(copy, point, isHM60A)}
      onSave={(nodes) => saveFile(file, () => build(nodes))}
      renderControls={(controls) => <EditorControls {...controls} />}
    />
  )
}
