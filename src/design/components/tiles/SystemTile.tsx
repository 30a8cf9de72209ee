/*
 * Draws a fixed-size tile with an icon over a title, and explains on a tooltip why it is disabled.
 * The tooltip wraps a plain box around the button, while the margin stays outside both.
 */
import { TileButton } from '../../foundation/buttons/TileButton'
import { Tooltip } from '../../foundation/feedback/Tooltip'
import { Div } from '../../foundation/styling/primitives'
import type { StyleValue } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

export interface SystemTileProps {
  title: string
  icon: string
  onClick: () => void
  m?: StyleValue
  disabled?: boolean
  /** Says why the tile is disabled. */
  accessMessage?: string
  disableTooltip?: boolean
}

export function SystemTile(props: SystemTileProps) {
  const { title, icon, onClick, disabled = false, accessMessage } = props
  const theme = useTheme()
  const { palette, typography } = theme
  // These spacings are CSS lengths with their unit, so they can be joined into a shorthand; the
  // tile's padding below reads top, sides, bottom.
  const { xxs, xs, md } = spacingPx(theme)
  // Room for two lines in every tile, so that the icons of a row stand level.
  const titleStyles = { fontSize: typography.fontSizeSmall, lineHeight: '16px', height: 32 }
  // The tooltip needs three things at once: a disabled tile, a message, and no disableTooltip. A
  // message on an enabled tile is therefore not shown. A margin of 0 is kept, since only null or
  // undefined falls back to md. The width is 120 unless the content cannot be broken that narrow,
  // and in a flex row the tile neither grows nor shrinks.
  return (
    <Div m={props.m ?? md} flex="none">
      <Tooltip
        testId="systemTile-tooltip"
        placement="bottom"
        message={accessMessage}
        disableToolTip={!disabled || !accessMessage || props.disableTooltip}
        styles={{ root: { display: 'block' } }}
      >
        <Div width={120} minWidth="min-content" height={110} bg={palette.common.white}>
          <TileButton
            {...{ title, onClick }}
            isDisabled={disabled}
            icon={{ glyph: icon, size: 48, styles: { root: { mb: xxs, color: palette.grey[60] } } }}
            styles={{ root: { p: `${md} ${xxs} ${xs}` }, title: titleStyles }}
          />
        </Div>
      </Tooltip>
    </Div>
  )
}
