/*
 * Shows the label of the given unit in a narrow bar, but only on a site with more than one unit.
 */
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { useUnit } from '../site/UnitProvider'

/** Says which of several units a page is about, where no selector does. */
export function UnitLine({ unit }: { unit: UnitRecord | undefined }) {
  const { units } = useUnit()
  return unit && units.length > 1 && <Line>{getUnitLabelText(unit)}</Line>
}

/**
 * In a flex column, `flex: 'none'` keeps the bar at the height of its text when the page below
 * needs room.
 */
const Line = styled(Div).attrs(({ theme }) => ({
  ...bodyText(theme),
  flex: 'none',
  px: `${theme.spacing.md}px`,
  py: '2px',
  fontSize: theme.typography.fontSizeSmall,
  bg: theme.palette.common.bg,
}))``
