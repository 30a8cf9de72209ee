/*
 * Provides the canvas's button bar and the square icon button that it is built from. Zooming goes
 * straight to React Flow, whereas fitting is handed in, because the caller knows about the panel
 * that may take up room. Further buttons follow as children.
 */
import { useReactFlow } from '@xyflow/react'
import type { PropsWithChildren } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { styled } from '@/design/foundation/styling/styled'
import { ViewerControlsContainer } from '../../core/viewer/viewerBoxes'

/** The bar in the canvas's top right corner: zoom and fit, then the screen's own buttons. */
export function CanvasControls({ fit, children }: PropsWithChildren<{ fit: () => void }>) {
  const { t } = useTranslation()
  // Works only below a ReactFlowProvider, whose canvas it zooms.
  const { zoomIn, zoomOut } = useReactFlow()
  return (
    <Bar>
      <CanvasButton label={t('t4750')} glyph={ICON.ZOOM_IN} onClick={zoomIn} />
      <CanvasButton label={t('t4751')} glyph={ICON.ZOOM_OUT} onClick={zoomOut} />
      <CanvasButton label={t('t4752')} glyph={ICON.COLLAPSE} onClick={fit} />
      {children}
    </Bar>
  )
}

interface CanvasButtonProps extends PropsWithChildren {
  label: string
  /** In place of the label as the tooltip. */
  title?: string
  glyph?: string
  onClick: () => unknown
  disabled?: boolean
  testId?: string
}

export function CanvasButton(props: CanvasButtonProps) {
  // The title replaces only the tooltip; assistive technology still gets the label.
  const { label, title = label, glyph, onClick, disabled, testId, children } = props
  // The click event is not passed on. Handlers such as zoomIn take options as their first argument
  // and would mistake the event for them.
  return (
    <Button
      variant="tertiary"
      aria-label={label}
      keepsFocus
      onClick={() => onClick()}
      styles={{ root: { flex: 'none', width: 36, height: 36, padding: 0 } }}
      {...{ title, disabled, testId }}
    >
      {glyph && <Icon glyph={glyph} size={20} />}
      {children}
    </Button>
  )
}

const Bar = styled(ViewerControlsContainer)`
  right: 15px;
  left: auto;
`
