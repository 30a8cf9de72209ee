import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { GRAPH_EDIT_KEY, useViewerSelection } from './useViewerSelection'

interface ZoomControlsProps {
  zoomHandler: (isZoomIn: boolean) => void
  onClickToFit: () => void
}

export function ZoomControls({ zoomHandler, onClickToFit }: ZoomControlsProps) {
  const { t } = useTranslation()
  if (useViewerSelection().selection !== GRAPH_EDIT_KEY) return null

  const button = (testId: string, glyph: string, name: string, onClick: () => void) => (
    <Button
      variant="tertiary"
      iconProps={{ glyph, size: 24 }}
      aria-label={name}
      title={name}
      styles={{ root: { width: 42, height: 42 } }}
      {...{ testId, onClick }}
    />
  )
  return (
    <Div display="flex" flex="none">
      {button('zoomIn-button', ICON.ZOOM_IN, t('t4750'), () => zoomHandler(true))}
      {button('zoomOut-button', ICON.ZOOM_OUT, t('t4751'), () => zoomHandler(false))}
      {button('screen-fit-button', ICON.COLLAPSE, t('t4752'), () => onClickToFit())}
    </Div>
  )
}
