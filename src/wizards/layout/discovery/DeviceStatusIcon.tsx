/*
 * Draws a discovery status as a coloured glyph, either bare or inside a tooltip that explains it.
 * Both components look the status up in one shared table, and the explained one draws the bare
 * one, so a change to the table reaches the rows and any legend together.
 */
import { useTranslation } from 'react-i18next'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { DiscoveryStatusColor } from '@/unit/layout/enumerations'

const { GREEN, ORANGE, RED, RED_ORANGE } = DiscoveryStatusColor

/**
 * RED_ORANGE has the glyph and colour of ORANGE, and only its second text tells the two apart.
 */
const STATUS_LOOKS = {
  [GREEN]: { glyph: ICON.CHECK_CIRCLE, color: 'success', texts: ['t3366'] },
  [ORANGE]: { glyph: ICON.WARNING, color: 'warning', texts: ['t517'] },
  [RED_ORANGE]: { glyph: ICON.WARNING, color: 'warning', texts: ['t517', 't3367'] },
  [RED]: { glyph: ICON.ERROR_CIRCLE, color: 'error', texts: ['t3367'] },
} as const

export function StatusGlyph({ status }: { status: DiscoveryStatusColor }) {
  const { glyph, color } = STATUS_LOOKS[status]
  return <Icon glyph={glyph} size={24} color={useTheme().palette[color].main} />
}

export function DeviceStatusIcon(props: { status: DiscoveryStatusColor; isLastRow: boolean }) {
  const { t } = useTranslation()
  // The same lines fill the tooltip and, joined with commas, the accessible name. Each line is
  // also its own React key, so the texts of one status must differ.
  const lines = STATUS_LOOKS[props.status].texts.map((key) => t(key))
  return (
    <Tooltip
      placement={props.isLastRow ? 'right' : 'bottom'}
      message={lines.map((line) => <div key={line}>{line}</div>)}
    >
      <Div role="img" aria-label={lines.join(', ')} display="flex">
        <StatusGlyph status={props.status} />
      </Div>
    </Tooltip>
  )
}
