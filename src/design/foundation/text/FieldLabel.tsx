/*
 * Presets the label primitive with the theme's secondary text colour and label typography.
 */
import { Label } from '../styling/primitives'
import { styled } from '../styling/styled'

export const FieldLabel = styled(Label).attrs(({ theme }) => ({
  color: theme.palette.text.secondary,
  ...theme.typography.label,
}))``
