import { TreeViewItemRow, TreeViewItemToggle } from '@/design/components/tree/TreeViewItemRow'
import type { RowOptions } from '@/design/components/tree/treeItem'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { darken } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import type { EquipmentRow } from './equipmentChoice'

interface EquipmentTreeRowProps {
  item: EquipmentRow
  options: RowOptions<EquipmentRow>
  level?: number
}

/** A row of the header's device list, followed by the rows below it while it is open. */
export function EquipmentTreeRow({ item, options, level = 0 }: EquipmentTreeRowProps) {
  const theme = useTheme()
  const { blue, common } = theme.palette
  const isRowSelected = options.isRowSelected(item)
  const isOpen = options.openSections.includes(item.id)
  const hasNestedItems = item.items.length > 0
  const row = options.getItemRowProps()
  const toggle = options.getToggleProps()

  return (
    <Branch>
      <TreeViewItemRow
        {...row}
        testId="equipmentTreeSelect-treeViewContentDiv"
        isRowSelected={isRowSelected}
        aria-expanded={hasNestedItems ? isOpen : undefined}
        cursor={item.isGroupOnly ? 'not-allowed' : 'pointer'}
        onClick={(event) => item.isGroupOnly || row.onClick(event, item)}
        onKeyDown={(event) => row.onKeyDown(event, item)}
      >
        <TreeViewItemToggle
          {...toggle}
          {...{ level, hasNestedItems }}
          testId={`${item.id}-tree-item`}
          aria-hidden
          color={common.white}
          cursor="pointer"
          onClick={(event) => toggle.onClick(event, item)}
          onKeyDown={(event) => toggle.onKeyDown(event, item)}
        >
          <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
        </TreeViewItemToggle>
        <Div
          title={item.name}
          ml={spacingPx(theme).xxs}
          color={isRowSelected ? blue[100] : common.white}
          {...singleLineStyles}
        >
          {item.name}
        </Div>
      </TreeViewItemRow>
      {isOpen &&
        item.items.map((child) => (
          <EquipmentTreeRow key={child.id} item={child} options={options} level={level + 1} />
        ))}
    </Branch>
  )
}

// The built-in row is made for a white list.
const Branch = styled(Div)`
  width: 100%;

  & [role='button']:is(:hover, :focus) {
    color: ${({ theme }) => theme.palette.common.white};
    background-color: ${({ theme }) => darken(theme.palette.black[80], 0.3)};
  }
  & [role='button']:focus-visible {
    box-shadow: inset 2px 0;
  }
`
