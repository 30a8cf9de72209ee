import type { StylesConfig } from 'react-select'
import { singleLineStyles } from '../inputs/fieldLook'
import { lighten } from '../theme/colors'
import type { Theme } from '../theme/theme'
import type { SelectField } from './selectTypes'

/** The style functions for the parts that the kit draws itself. */
export function selectStyles<Option, IsMulti extends boolean>(
  theme: Theme,
  { partStyles, error }: SelectField,
): StylesConfig<Option, IsMulti> {
  const { palette, typography, spacing, shape } = theme
  const { fontFamily, fontSizeBase: fontSize } = typography
  const valueText = { fontFamily, fontWeight: typography.fontWeightBold, margin: 0 }
  return {
    option: (_, state) => ({ ...optionStyle(theme, state), ...partStyles.option }),
    clearIndicator: (base) => ({ ...base, color: palette.grey[100], cursor: 'pointer' }),
    input: (base) => ({
      ...base,
      ...valueText,
      padding: 0,
      color: palette.text.primary,
      caretColor: palette.text.primary,
    }),
    menu: (base, { placement }) => ({
      ...base,
      zIndex: theme.zIndex.selectInput,
      margin: 0,
      fontFamily,
      fontSize,
      fontWeight: typography.fontWeightRegular,
      textAlign: 'left',
      color: palette.text.primary,
      border: `1px solid ${error ? palette.error.main : palette.grey[100]}`,
      // Covers the control's lower border, so that the two read as one box.
      ...(placement === 'bottom' && { top: 'calc(100% - 1px)', borderTop: 'none' }),
      borderRadius: `0 0 ${shape.borderRadius}px ${shape.borderRadius}px`,
      boxShadow: theme.shadows[4],
      ...partStyles.menu,
    }),
    menuList: (base) => ({ ...base, padding: spacing.xs, ...partStyles.menuList }),
    menuPortal: (base) => ({ ...base, zIndex: 9999 }),
    singleValue: () => ({
      ...valueText,
      ...singleLineStyles,
      position: 'absolute',
      left: 0,
      width: '100%',
      boxSizing: 'border-box',
      paddingInline: 'inherit',
      fontSize,
      lineHeight: 'normal',
      cursor: 'default',
    }),
    multiValue: (base) => ({ ...base, ...partStyles.multiValue }),
  }
}

function optionStyle(
  { palette, typography, spacing }: Theme,
  state: { isDisabled: boolean; isSelected: boolean; isFocused: boolean },
) {
  const highlighted = {
    color: palette.primary.main,
    background: lighten(palette.action.hover, 0.5),
  }
  const enabled = {
    color: palette.text.secondary,
    cursor: 'pointer',
    ...(state.isFocused && highlighted),
    ...(state.isSelected && { ...highlighted, background: palette.action.hover }),
    '&:hover, &:focus': highlighted,
    // A contrast theme drops the background.
    '@media (forced-colors: active)': state.isFocused && {
      outline: '2px solid',
      outlineOffset: -2,
    },
  }
  const disabled = { color: lighten(palette.text.secondary, 0.5), cursor: 'not-allowed' }
  return {
    ...typography.button,
    height: '100%',
    padding: spacing.xs,
    borderBottom: `1px solid ${palette.divider}`,
    outline: 'none',
    '&:last-of-type': { borderBottom: 'none' },
    ...(state.isDisabled ? disabled : enabled),
  }
}
