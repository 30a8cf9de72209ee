/*
 * Shows the information menu of the selected unit through the general configuration view, with two
 * exceptions: calculation rows are split into columns, and the software menu has a pane of its
 * own. The times that the view reports are kept here, and only those of the current unit are
 * handed back to it.
 */
import { useState } from 'react'
import { ConfigurationBody } from '@/configuration/page/ConfigurationBody'
import type { ItemRenderer } from '@/configuration/rows/rowTypes'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { SelectedUnitFrame } from '@/runtime/page/SelectedUnitFrame'
import { routes } from '@/runtime/routing/routes'
import { useSelectedUnit } from '@/runtime/site/useSelectedUnit'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { UnitInformationPanel } from './site/UnitInformationPanel'

/** The unit lays these rows out as a table, with three blanks or more between the cells. */
const renderColumns: ItemRenderer = ({ name = '', ind }) => {
  // 'Flow   12 l/s' gives 'Flow' and '12 l/s', as a single blank does not split. Blanks at the
  // start give an empty first cell, which the filter drops.
  const cells = name.split(/ {3,}/).filter(Boolean)
  // An ind of 2 gives 40px; a missing or unreadable one gives 0px. Only the first cell is
  // indented.
  const indent = `${(Number(ind) || 0) * 20}px`
  return (
    <Columns testId={`infoPage-${name}-label`}>
      {cells.map((text, column) => (
        <Div key={column} pl={column === 0 && indent}>
          {text}
        </Div>
      ))}
    </Columns>
  )
}

/**
 * Makes one column of equal width for each cell. The lower bound of 0 lets a long word break
 * instead of widening its column.
 */
const Columns = styled('div')`
  display: grid;
  grid-auto-columns: minmax(0, 1fr);
  grid-auto-flow: column;
  column-gap: ${({ theme }) => theme.spacing.xs}px;
  width: 100%;
  overflow-wrap: break-word;
`

/**
 * Both tables stand outside the component, so the view gets the same objects on each render.
 */
const RENDERERS = { [ConfigurationMenuId.INFO_CALCULATIONS]: renderColumns }
const OWN_PANES = new Map([[ConfigurationMenuId.INFO_SOFTWARE, UnitInformationPanel]])

/** A unit's own information menu. */
export function InfoPage() {
  const [unit, selectUnit] = useSelectedUnit()
  const writeAccess = useFeatureFlag('SystemConfigurationWrite')
  // By unit, then by menu: one unit's time must not stand above the list of another.
  const [times, setTimes] = useState<Record<string, Record<string, number>>>({})
  const addr = unit?.unit_addr ?? ''
  // Builds on the latest state, so two times reported in a row are both kept. A callback from an
  // earlier render still files its time under the unit of that render.
  const updateTime = (menuId: string, time: number) =>
    setTimes((known) => ({ ...known, [addr]: { ...known[addr], [menuId]: time } }))

  return (
    <SelectedUnitFrame unit={unit}>
      <ConfigurationBody
        route={routes.pages.info.unit}
        rootMenuId={ConfigurationMenuId.INFO}
        itemByTabRenderers={RENDERERS}
        ownPanes={OWN_PANES}
        onUnitSelection={selectUnit}
        updateTimeByMenuId={times[addr]}
        {...{ unit, writeAccess, updateTime }}
      />
    </SelectedUnitFrame>
  )
}
