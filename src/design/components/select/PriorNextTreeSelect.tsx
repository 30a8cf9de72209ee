/*
 * Shows one selected item of a tree, with arrows to its neighbours and a popup that lists the
 * whole tree. The selection and the open sections live together in `view`, next to the props they
 * were derived from, so that a change of those props can be noticed during rendering and start the
 * view afresh. Arrows and tree rows both go through `select`, which updates the view and then
 * tells the owner. The popup's open state is kept apart, in `list`.
 */
import { type MouseEvent, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon, type IconProps } from '../../foundation/icons/Icon'
import { singleLineStyles } from '../../foundation/inputs/fieldLook'
import { innerButtonRings } from '../../foundation/keyboard/focusRing'
import { ClickOutside } from '../../foundation/layout/ClickOutside'
import { ButtonElement, Div, Span } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { usePopup } from '../dropdown/usePopup'
import { TreeView } from '../tree/TreeView'
import type { RowTemplate, TreeItem } from '../tree/treeItem'
import { pathToTop, type StepDirection, stepThroughTree } from './stepping'

export interface PriorNextTreeSelectProps<Item extends TreeItem> {
  /**
   * Compared by identity and length: a new array, even with equal content, resets the selection
   * and the open sections.
   */
  data?: readonly Item[]
  displayKey?: keyof Item
  /**
   * Compared by identity too, so a new object with the same id puts the selection back on it. Null
   * or an unknown id selects the first item.
   */
  preselectedItem?: Pick<TreeItem, 'id'> | null
  onSelectItem?: (item: Item) => void
  /**
   * Concerns the rows of the tree; the arrows close the list regardless.
   */
  closeOnSelect?: boolean
  /** The last item repeats the current one, and the arrows skip it. */
  flatMode?: boolean
  label?: string
  rowTemplate?: RowTemplate<Item>
  emptyPlaceholder?: ReactNode
  /** Above the listed tree. */
  notice?: ReactNode
  iconProps?: IconProps
  customStyles?: PartStyles<'wrapper' | 'main' | 'arrows' | 'icons' | 'selectContent' | 'options'>
  testId?: string
}

/**
 * One shared array, because an inline default would be a new one on each render, and the
 * comparison with `view.data` would then restart rendering without end.
 */
const NO_ITEMS: never[] = []

/**
 * One downward chevron, turned a quarter either way, serves both arrows.
 */
const ARROWS = {
  prior: { testId: 'prev-arrow', rotate: 90, label: 't4006' },
  next: { testId: 'next-arrow', rotate: -90, label: 't5341' },
}

/** One item of a tree between arrows that step through it; a press on the item lists the tree. */
export function PriorNextTreeSelect<Item extends TreeItem>(props: PriorNextTreeSelectProps<Item>) {
  const { data = NO_ITEMS, displayKey = 'name', preselectedItem, label, customStyles = {} } = props
  const { t } = useTranslation()
  const theme = useTheme()
  const { xxs, xs } = spacingPx(theme)
  const list = usePopup({ overlap: 5 })

  const [view, setView] = useState(() => startingView<Item>(data, preselectedItem))
  // Setting state while rendering makes React start over before it shows the outdated selection.
  // The count also catches an array that was lengthened or shortened in place.
  if (
    view.data !== data ||
    view.count !== data.length ||
    view.preselectedItem !== preselectedItem
  ) {
    setView(startingView<Item>(data, preselectedItem))
  }
  const text = String(view.selected?.[displayKey] ?? '')

  // Leaves the open sections as they are. The starting selection does not come through here, so
  // the owner is not told of it.
  function select(item: Item) {
    setView((present) => ({ ...present, selected: item }))
    props.onSelectItem?.(item)
  }

  function step(event: MouseEvent, direction: StepDirection) {
    // The arrows lie inside the bar, whose click handler would otherwise toggle the list as well.
    event.stopPropagation()
    list.close()
    // Undefined for an empty tree, and then nothing is reported. Otherwise stepping wraps, so a
    // lone item outside flat mode is selected and reported again.
    const item = stepThroughTree<Item>(data, view.selected?.id, direction, props.flatMode)
    if (item) select(item)
  }

  const arrow = (direction: StepDirection) => (
    <Button
      variant="tertiary"
      testId={ARROWS[direction].testId}
      data-direction={direction}
      aria-label={t(ARROWS[direction].label)}
      onClick={(event) => step(event, direction)}
      styles={{ root: { flexShrink: 0, ...customStyles.arrows } }}
    >
      <Icon
        glyph={ICON.CHEVRON_DOWN}
        size={16}
        rotate={ARROWS[direction].rotate}
        styles={{ root: customStyles.icons }}
        {...props.iconProps}
      />
    </Button>
  )

  // The popup lies inside ClickOutside, so a press on a row is not an outside click, but beside
  // the bar, so that press does not toggle the list. Closing hides the tree with `display` and
  // keeps it mounted.
  return (
    <ClickOutside
      onClickOutside={list.close}
      testId={props.testId}
      elRef={list.setAnchor}
      position="relative"
      {...customStyles.wrapper}
    >
      <Bar onClick={list.toggle} {...customStyles.main}>
        {arrow('prior')}
        <CurrentItem aria-expanded={list.isOpen} px={xs} py={xxs} {...customStyles.selectContent}>
          {label && (
            <Span fontSize="10px" color={theme.palette.black[40]}>
              {label}
            </Span>
          )}
          <Span title={text} maxWidth="100%" fontSize="14px" {...singleLineStyles}>
            {text}
          </Span>
        </CurrentItem>
        {arrow('next')}
      </Bar>
      <Div
        elRef={list.setPopup}
        style={list.position}
        zIndex={1}
        width="100%"
        minWidth={180}
        bg={theme.palette.common.white}
        {...customStyles.options}
      >
        <List display={list.isOpen ? 'flex' : 'none'} py={xxs}>
          {props.notice}
          <TreeView<Item>
            data={data}
            selectedRow={view.selected}
            onRowSelect={(item) => {
              select(item)
              if (props.closeOnSelect) list.close()
            }}
            openSections={view.openSections}
            onOpenSectionChange={(openSections) =>
              setView((present) => ({ ...present, openSections }))
            }
            rowTemplate={props.rowTemplate}
            emptyPlaceholder={props.emptyPlaceholder}
            styles={{ row: { root: { fontWeight: theme.typography.fontWeightBold } } }}
          />
        </List>
      </Div>
    </ClickOutside>
  )
}

/**
 * Builds the view for a set of props. If `frozen` lies in `pack`, the path is [frozen, pack]:
 * `frozen` is selected and both ids are open, which makes the selected row visible. Without a
 * match the first top-level item is used; with empty data `selected` is undefined.
 */
function startingView<Item extends TreeItem>(
  data: readonly Item[],
  preselectedItem: Pick<TreeItem, 'id'> | null | undefined,
) {
  const found = pathToTop(data, preselectedItem?.id)
  const path = found.length > 0 ? found : data.slice(0, 1)
  const openSections = path.map(({ id }) => id)
  return { data, count: data.length, preselectedItem, selected: path[0], openSections }
}

/**
 * The hover rule asks for `data-direction` because the current item is a direct child button as
 * well and must not match.
 */
const Bar = styled(Div).attrs(() => ({
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  height: '100%',
  cursor: 'pointer',
  userSelect: 'none',
}))`
  ${innerButtonRings}

  & > button[data-direction]:hover:enabled {
    color: ${({ theme }) => theme.palette.common.white};
    background: none;
  }
`

/** A button, so that the keyboard can open the list; its click is handled by the bar. */
const CurrentItem = styled(ButtonElement).attrs(() => ({
  type: 'button',
  display: 'flex',
  flexDirection: 'column',
  flex: '1 1 auto',
  minWidth: 0,
  fontFamily: 'inherit',
  textAlign: 'left',
  color: 'inherit',
  bg: 'transparent',
  border: 'none',
  cursor: 'inherit',
}))``

/**
 * `display` is missing here on purpose of the caller, which sets it to flex or none.
 */
const List = styled(Div).attrs(() => ({
  flexDirection: 'column',
  overflowY: 'auto',
  boxShadow: 3,
}))`
  .treeview-group {
    border-bottom: 1px solid ${({ theme }) => theme.palette.grey[100]};
  }
`
