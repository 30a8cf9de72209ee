/*
 * Lets the user move between views from the foot of a viewer, by tabs or by a stepper with a list.
 * Both forms take the same entries and report a choice to `choose`, which alone navigates; the new
 * address then comes back as `currentId` and moves the mark. Nothing about the current view is
 * stored here.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { PriorNextTreeSelect } from '@/design/components/select/PriorNextTreeSelect'
import { TreeViewItemRow } from '@/design/components/tree/TreeViewItemRow'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths } from '@/design/foundation/theme/theme'
import { useSteady } from '@/runtime/hooks/useSteady'
import { viewPathOf } from './viewAddress'

type Entry = { id: string; name: string }

interface ViewSelectorBarProps {
  views: readonly Entry[]
  currentId: string | undefined
  /** With more views, or on a narrow screen, arrows step through them in place of tabs. */
  maxTabs?: number
}

interface ChoiceProps extends Pick<ViewSelectorBarProps, 'views' | 'currentId'> {
  onChoose: (view: Entry) => void
}

/** The foot of a viewer. The choice keeps the query, and with it the parameter list. */
export function ViewSelectorBar({ views, currentId, maxTabs = Infinity }: ViewSelectorBarProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { pathname, search } = useLocation()
  const isNarrow = useScreenSize({ lg: breakpointWidths(useTheme()).lg }).screenIsAtMost('lg')
  // The provider builds a new `total` at each render, while the stepper's memo depends on the
  // identity of this array. Only id and name are compared, the two fields that the selector needs.
  const entries = useSteady(views.map(({ id, name }) => ({ id, name })))
  if (entries.length === 0) return null

  // The repeated row must be caught here, as its id would otherwise be turned into the address of
  // a view that does not exist. The path being left goes along in the navigation state as
  // `currentUrl`.
  function choose({ id }: Entry) {
    if (id === currentId || id === CURRENT_ROW) return
    void navigate({ pathname: viewPathOf(id), search }, { state: { currentUrl: pathname } })
  }

  // With `maxTabs` at 5, five views on a wide screen are tabs and a sixth brings the stepper. With
  // the default of Infinity, only a narrow screen does.
  const Choice = isNarrow || entries.length > maxTabs ? ViewStepper : ViewTabs
  return (
    <Bar aria-label={t('t2237')} data-testid="view-selector">
      <Choice views={entries} currentId={currentId} onChoose={choose} />
    </Bar>
  )
}

function ViewTabs({ views, currentId, onChoose }: ChoiceProps) {
  return views.map((view) => (
    <Tab
      key={view.id}
      type="button"
      title={view.name}
      aria-current={view.id === currentId}
      onClick={() => onChoose(view)}
    >
      {view.name}
    </Tab>
  ))
}

/** The id of the list's last row, which repeats the current view. No view has it. */
const CURRENT_ROW = '/'

function ViewStepper({ views, currentId, onChoose }: ChoiceProps) {
  const { palette } = useTheme()
  // Undefined when the address names no listed view; the extra row is then the preselected one.
  const current = views.find(({ id }) => id === currentId)
  // For views a and b with b current, the rows are a, b and a last one with the id '/' and the
  // name of b. The memo keeps the list the same until the views or the current one change.
  const rows = useMemo(
    () => [...views, { id: CURRENT_ROW, name: current?.name ?? '' }],
    [views, current],
  )
  return (
    <PriorNextTreeSelect<Entry>
      flatMode
      closeOnSelect
      data={rows}
      // A new record at each drawing takes the select back from the last row.
      preselectedItem={{ id: current?.id ?? CURRENT_ROW }}
      onSelectItem={onChoose}
      rowTemplate={({ item, options }) =>
        item.name && (
          <TreeViewItemRow
            {...options.getItemRowProps()}
            isRowSelected={item.id === currentId || item.id === CURRENT_ROW}
            bg={item.id === CURRENT_ROW && palette.action.hover}
            flex={1}
            px="16px"
            cursor="pointer"
          >
            {item.name}
          </TreeViewItemRow>
        )
      }
      customStyles={{
        wrapper: { width: '100%', maxWidth: 480, height: 42 },
        selectContent: { alignItems: 'center', fontWeight: 600 },
        options: { display: 'flex', flexDirection: 'column', maxHeight: 'min(500px, 70vh)' },
      }}
    />
  )
}

/**
 * The doubled `&&` raises the specificity above the stepper's own hover rule, and `:enabled`
 * leaves a disabled arrow without a hover colour.
 */
const Bar = styled('nav')`
  position: relative;
  z-index: 1;
  display: flex;
  flex: none;
  flex-wrap: wrap;
  justify-content: center;
  padding: 0 10%;
  border-top: 1px solid ${({ theme }) => theme.palette.divider};
  background: ${({ theme }) => theme.palette.common.white};
  /* The stepper's own hover colour is for a dark ground. */
  && button[data-direction]:hover:enabled {
    color: inherit;
    background: ${({ theme }) => theme.palette.action.hover};
  }
`

/**
 * The mark of the current tab hangs on the `aria-current` attribute, so dropping that from
 * `ViewTabs` would also remove the visible mark. Names wider than 200px are cut, and the button's
 * title gives them in full.
 */
const Tab = styled('button')`
  max-width: 200px;
  height: 42px;
  padding: 0 ${({ theme }) => theme.spacing.lg}px;
  overflow: hidden;
  border: none;
  background: none;
  color: ${({ theme }) => theme.palette.text.secondary};
  font: inherit;
  font-weight: 600;
  text-overflow: ellipsis;
  white-space: nowrap;
  cursor: pointer;
  &:hover {
    background: ${({ theme }) => theme.palette.action.hover};
  }
  &[aria-current='true'] {
    box-shadow: inset 0 3px ${({ theme }) => theme.palette.brand.main};
    color: ${({ theme }) => theme.palette.text.primary};
  }
  ${innerFocusRing}
`
