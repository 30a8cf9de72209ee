import {
  Children,
  cloneElement,
  isValidElement,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { innerFocusRing } from '../../foundation/keyboard/focusRing'
import { keyboardClick } from '../../foundation/keyboard/keyboardClick'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { spacingPx } from '../../foundation/theme/theme'
import { ListItemMeta, type ListItemMetaProps } from './ListItemMeta'
import { type ItemRendering, renderItems } from './renderItems'

export interface ListItemProps<SubItem> extends ItemRendering<SubItem> {
  isSelected?: boolean
  onClick?: (event: MouseEvent) => void
  children?: ReactNode
  actions?: (ButtonProps & { key: string })[]
  /** Items for `renderItem`, or ready content. */
  subItems?: SubItem[] | ReactElement | string
  onToggleExpand?: (isExpanded: boolean) => void
  styles?: PartStyles
  /** Given by the list. */
  isCompact?: boolean
  /** Given by the item above. */
  isSubItem?: boolean
}

export function ListItem<SubItem>({
  isSelected = false,
  onClick,
  children,
  actions = [],
  subItems,
  onToggleExpand,
  styles,
  isCompact = false,
  isSubItem = false,
  ...rendering
}: ListItemProps<SubItem>) {
  const { t } = useTranslation()
  const [isExpanded, setExpanded] = useState(false)
  const hasSubItems = Array.isArray(subItems) ? subItems.length > 0 : Boolean(subItems)
  const parts = Children.toArray(children)

  function toggle() {
    setExpanded(!isExpanded)
    onToggleExpand?.(!isExpanded)
  }

  return (
    <Entry onClick={onClick} $isSubItem={isSubItem}>
      <Row
        testId="listItem"
        minHeight={isCompact ? 64 : 84}
        aria-current={isSelected || undefined}
        {...(onClick && keyboardClick)}
        {...styles?.root}
      >
        {parts.filter(isMeta).map((meta) => cloneElement(meta, { isCompact }))}
        {parts.filter((part) => !isMeta(part))}
        {(actions.length > 0 || hasSubItems) && (
          <Div
            testId="listItemAction"
            display="flex"
            alignItems="center"
            flex="none"
            ml="auto"
            onClick={(event) => event.stopPropagation()}
          >
            {actions.map(({ key, ...action }) => (
              <Button key={key} small variant="tertiary" {...action} />
            ))}
            {hasSubItems && (
              <Button
                small
                variant="tertiary"
                testId="chevron"
                aria-label={t('t3219')}
                aria-expanded={isExpanded}
                iconProps={{ glyph: ICON.CHEVRON_DOWN, rotate: isExpanded ? 180 : 0 }}
                onClick={toggle}
              />
            )}
          </Div>
        )}
      </Row>
      {isExpanded && hasSubItems && (
        <SubItems>
          {Array.isArray(subItems)
            ? renderItems(subItems, rendering, { isCompact, isSubItem: true })
            : subItems}
        </SubItems>
      )}
    </Entry>
  )
}

ListItem.Meta = ListItemMeta

function isMeta(part: unknown): part is ReactElement<ListItemMetaProps> {
  return isValidElement(part) && part.type === ListItemMeta
}

const Entry = styled(Div)<{ $isSubItem: boolean }>`
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  ${({ $isSubItem }) => $isSubItem && '&:last-child { border-bottom: none; }'}
`

const Row = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  boxSizing: 'border-box',
  px: spacingPx(theme).md,
}))`
  &[tabindex] {
    cursor: pointer;
  }
  &[tabindex]:hover,
  &[aria-current] {
    background: ${({ theme }) => theme.palette.action.hover};
  }
  ${innerFocusRing}
`

const SubItems = styled(Div).attrs(({ theme }) => ({
  ml: spacingPx(theme).xlg,
  borderTop: `1px solid ${theme.palette.divider}`,
}))``
