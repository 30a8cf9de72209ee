/*
 * Draws one button for each entry of `MODES` and marks the one that equals the current selection.
 * The selection lives in `useViewerSelection`, not here, so the toggle follows changes made
 * elsewhere.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import {
  GRAPH_EDIT_KEY,
  PARAMETER_KEY,
  useViewerSelection,
} from '../../core/viewer/useViewerSelection'

/**
 * The order here is the order of the buttons. A selection that equals neither key leaves both
 * unpressed, and a press on the active mode does not set it again.
 */
const MODES = [
  { mode: GRAPH_EDIT_KEY, glyph: ICON.GRAPHICEDIT, labelKey: 't4912' },
  { mode: PARAMETER_KEY, glyph: ICON.PARAMETERS, labelKey: 't4913' },
]

/** Between the drawing and the parameter list of the view that the address names. */
export function ModeToggle() {
  const { t } = useTranslation()
  const { selection, setSelection } = useViewerSelection()
  return (
    <Div display="flex" flex="none" border={`1px solid ${useTheme().palette.divider}`}>
      {MODES.map(({ mode, glyph, labelKey }) => (
        <Button
          key={mode}
          variant={mode === selection ? 'primary' : 'default'}
          aria-label={t(labelKey)}
          aria-pressed={mode === selection}
          title={t(labelKey)}
          iconProps={{ glyph, size: 24 }}
          onClick={() => mode !== selection && setSelection(mode)}
          styles={{ root: { width: 34, height: 34, padding: 0, borderRadius: 0 } }}
        />
      ))}
    </Div>
  )
}
