import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { useDrag, useDrop } from 'react-dnd'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { alpha } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { View } from '@/unit/graphics/model/View'
import { liesWithin } from '@/unit/graphics/viewList'
import type { StoredViewActions } from './useStoredViewActions'

const ROW = 'row'

/** The view itself, since its sort index changes with every move of the drag. */
interface DraggedRow {
  view: View
}

/** Makes a cloud view's row something to drag and to drop on. A unit view's is neither. */
export function useRowDrag(view: View | undefined, actions: StoredViewActions) {
  const [isWriting, setWriting] = useState(false)
  const canDrag = Boolean(view) && !actions.isWriting

  const [isDragged, connectHandle, connectPreview] = useDrag({
    type: ROW,
    canDrag,
    item() {
      actions.beginDrag()
      return { view }
    },
    end() {
      setWriting(true)
      void actions.endDrag().then(() => setWriting(false))
    },
    collect: (monitor) => monitor.isDragging(),
  })

  const [{ hovering, isNestTarget }, connectTarget] = useDrop({
    accept: ROW,
    canDrop: (dragged: DraggedRow) =>
      Boolean(view && !liesWithin(view.sortIndex, dragged.view.sortIndex)),
    drop(dragged, monitor) {
      // Let go over the arrows, the view has its place already.
      if (view && monitor.isOver({ shallow: true })) actions.nest(dragged.view.id, view.id)
    },
    collect(monitor) {
      const hovering = monitor.isOver() && monitor.canDrop() ? monitor.getItem().view : undefined
      return { hovering, isNestTarget: Boolean(hovering) && monitor.isOver({ shallow: true }) }
    },
  })

  // Stable, or each drawing would take the elements from the drag and hand them over anew.
  const refs = useMemo(
    () => ({
      rowRef(row: HTMLElement | null) {
        connectTarget(row)
        connectPreview(row)
      },
      handleRef: (handle: HTMLElement | null) => void connectHandle(handle),
    }),
    [connectTarget, connectPreview, connectHandle],
  )

  return {
    ...{ canDrag, isDragged, isWriting, hovering, isNestTarget },
    ...refs,
  }
}

interface NestDropHintProps {
  name: string
  level: number
  onReorder: () => void
}

/** Covers a row while another is dragged over it. The arrows at its end are the way to reorder. */
export function NestDropHint({ name, level, onReorder }: NestDropHintProps) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const [isReached, connect] = useDrop({
    accept: ROW,
    canDrop: () => false,
    collect: (monitor) => monitor.isOver(),
  })
  // Once on entering. At every hover, a second move would take the first one back.
  const reorder = useEffectEvent(onReorder)
  useEffect(() => {
    if (isReached) reorder()
  }, [isReached])

  return (
    <Div role="cell" testId="nest-drop-hint" {...COVER} bg={palette.grey[20]}>
      <Div flex={1} minWidth={0} {...ONE_LINE} style={{ paddingLeft: 64 + 24 * level }}>
        {t('t4931')} → {name}
      </Div>
      <Div
        testId="reorder-target"
        elRef={(element: HTMLElement | null) => void connect(element)}
        {...ARROWS}
        bg={alpha(palette.primary.main, 0.1)}
      >
        <Icon glyph={ICON.ARROW_UP} size={20} />
        <Icon glyph={ICON.ARROW_DOWN} size={20} />
      </Div>
    </Div>
  )
}

const CENTRED = { display: 'flex', alignItems: 'center' } as const
const COVER = { ...CENTRED, position: 'absolute', top: 0, left: 0, size: '100%' } as const
const ARROWS = { ...CENTRED, justifyContent: 'center', width: 72, height: '100%' } as const
const ONE_LINE = { overflow: 'hidden', whiteSpace: 'nowrap', textOverflow: 'ellipsis' } as const
