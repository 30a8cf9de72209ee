import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { ADDON_SIZE } from '../../foundation/inputs/fieldLook'
import { InputAddon, type InputAddonProps } from '../../foundation/inputs/InputAddon'
import { TextInput, type TextInputProps } from '../../foundation/inputs/TextInput'
import { darken } from '../../foundation/theme/colors'
import { useTheme } from '../../foundation/theme/ThemeProvider'

export type SearchInputProps = TextInputProps & { iconGlyph?: string; addonProps?: InputAddonProps }

/** A caller's `styles` replaces the search look as a whole. */
export function SearchInput({ iconGlyph = ICON.SEARCH, addonProps, ...props }: SearchInputProps) {
  const { palette, shape } = useTheme()
  const top = `${(shape.inputHeightSmall - ADDON_SIZE) / 2}px`
  return (
    <TextInput
      size="small"
      startInputAddon={
        <InputAddon
          position="start"
          isPointerEventsDisabled
          styles={{ root: { top, width: ADDON_SIZE, height: ADDON_SIZE } }}
          {...addonProps}
        >
          <Icon glyph={iconGlyph} size={ADDON_SIZE} />
        </InputAddon>
      }
      styles={{
        input: {
          borderColor: 'transparent',
          borderBottom: `1px solid ${palette.divider}`,
          borderRadius: 0,
          bg: darken(palette.common.bg, 0.015),
          boxShadow: 'none',
        },
      }}
      {...props}
    />
  )
}
