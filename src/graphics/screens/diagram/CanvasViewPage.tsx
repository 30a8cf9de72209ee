import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { UnitsGuard } from '@/runtime/page/UnitsGuard'
import { askBeforeClosing } from '@/runtime/routing/useLeaveGuard'
import { useUnit } from '@/runtime/site/UnitProvider'
import { formatXml } from '@/unit/graphics/drawing/formatXml'
import { UnitView } from '@/unit/graphics/files/unitView'
import type { Rule } from '@/unit/graphics/model/Rules'
import type { View } from '@/unit/graphics/model/View'
import { useFetchView } from '../../core/files/useFetchView'
import { GraphicViewerProvider } from '../../core/viewer/GraphicViewerProvider'
import { useConfirmation } from '../save/useConfirmation'

export interface OpenedView {
  view: View
  /** For an editor without a leave guard, once it has changed the view. */
  keepOpened: () => void
  /** Never fails: a failure is shown, and told by the result. */
  save: (xml: string, rules: readonly Rule[]) => Promise<boolean>
  isSaving: boolean
  /** Why this view cannot be saved. */
  refusal?: string
}

interface CanvasViewPageProps {
  /** Whether the right panel starts open for a view that has rules. */
  opensPanel?: boolean
  children: (opened: OpenedView) => ReactNode
}

/** Finds the view of the address for an editor, which it makes anew for each view. */
export function CanvasViewPage({ opensPanel, children }: CanvasViewPageProps) {
  const { t } = useTranslation()
  const { graphId } = useParams()
  const { loadError } = useUnit()
  const { view, opening, keepOpened, isLoading, fileLoading, onSaveView } = useFetchView(
    graphId,
    useConfirmation(),
  )
  const [isSaving, setSaving] = useState(false)

  async function save(xml: string, rules: readonly Rule[]) {
    setSaving(true)
    const { succeeded } = await askBeforeClosing(onSaveView({ xml: formatXml(xml), rules }))
    setSaving(false)
    return succeeded
  }

  const refusal = view instanceof UnitView ? t('t4954') : undefined
  return (
    <UnitsGuard
      isLoading={!view && (isLoading || fileLoading) && !loadError}
      isFailed={!view}
      onRetry={() => location.reload()}
    >
      {view && (
        <GraphicViewerProvider
          key={opening}
          hasRules={opensPanel && view.rules.getRulesCount() > 0}
        >
          {children({ view, keepOpened, save, isSaving, refusal })}
        </GraphicViewerProvider>
      )}
    </UnitsGuard>
  )
}
