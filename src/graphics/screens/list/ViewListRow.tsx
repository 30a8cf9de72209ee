/*
 * Draws one row of the view list, with its expander, name, dates, source, menu and drag handle.
 * Whether it is expanded is held by the caller, whether it is being renamed by the row itself. The
 * menu starts a renaming, NameField reports its end when it loses the focus, and the new name goes
 * back to the menu's rename. useRowDrag supplies the refs and flags for dragging, and while
 * another view hovers here a hint offers the reordering.
 */
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { Button } from '@/design/foundation/buttons/Button'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { TextInput } from '@/design/foundation/inputs/TextInput'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { routes } from '@/runtime/routing/routes'
import { useUnitPreferences } from '@/runtime/site/UnitProvider'
import type { ListedView } from '@/unit/graphics/viewList'
import { formatDateTime } from '@/unit/site/preferences'
import { Cell, ListLine, NameLink, RowMenu } from './listParts'
import { NestDropHint, useRowDrag } from './useRowDrag'
import { useRowMenu } from './useRowMenu'
import type { StoredViewActions } from './useStoredViewActions'
import type { ViewList } from './useViewList'

interface ViewListRowProps {
  view: ListedView
  level: number
  list: ViewList
  actions: StoredViewActions
  isExpanded: boolean
  setExpanded: (isExpanded: boolean) => void
  isExtraSmall: boolean
}

/**
 * Together 86% of the line. The rest is left for the cell with the menu and the handle, which an
 * automatic margin pushes to the right edge.
 */
export const COLUMN_WIDTHS = { name: '36%', created: '18%', updated: '18%', source: '14%' }
/**
 * Taken up even by a view without subviews, so that the names of one level line up.
 */
const EXPANDER_WIDTH = 32

export function ViewListRow(props: ViewListRowProps) {
  const { view, level, list, actions, isExpanded, setExpanded, isExtraSmall } = props
  const { id, name, stored } = view
  const { t } = useTranslation()
  const { spacing, palette } = useTheme()
  const [isRenaming, setRenaming] = useState(false)
  const menu = useRowMenu(props, () => setRenaming(true))
  const drag = useRowDrag(stored, actions)
  // Where the focus goes when a renaming ends by key: to the first button in this cell.
  const actionsCell = useRef<HTMLDivElement>(null)

  // An effect event, so that the effect depends on isNestTarget alone. With setExpanded as a
  // dependency, a new function from the caller could run it again and reopen a row that was just
  // collapsed.
  const expand = useEffectEvent(() => setExpanded(true))
  // Opens the row when it becomes the target for nesting. It is not closed again when the dragged
  // view moves on.
  useEffect(() => {
    if (drag.isNestTarget) expand()
  }, [drag.isNestTarget])

  function reorder() {
    // Hovering may have opened this row as a nest target, so a reorder closes it before the move.
    setExpanded(false)
    if (drag.hovering) actions.move(drag.hovering.id, id)
  }

  function endRenaming(typed: string) {
    setRenaming(false)
    // An empty or unchanged name ends the renaming without a write. The comparison ignores outer
    // spaces, but rename gets the text as typed: for a view 'Hall', 'Hall ' is dropped, while
    // 'Hall 2 ' is passed on with its last space.
    if (typed.trim() && typed.trim() !== name) menu.rename(typed)
  }

  return (
    <ListLine testId="view-row" elRef={drag.rowRef} opacity={drag.isDragged ? 0 : 1}>
      <Cell {...(isExtraSmall ? { flex: 1 } : { width: COLUMN_WIDTHS.name })}>
        <Div flex="none" width={EXPANDER_WIDTH} style={{ marginLeft: level * spacing.lg }}>
          {view.subViews.length > 0 && (
            <Button
              variant="tertiary"
              p="4px"
              aria-label={t('t4932', { name })}
              aria-expanded={isExpanded}
              iconProps={{ glyph: ICON.CHEVRON_DOWN, rotate: isExpanded ? 0 : -90 }}
              onClick={() => setExpanded(!isExpanded)}
            />
          )}
        </Div>
        {isRenaming ? (
          <NameField
            name={name}
            onEnd={endRenaming}
            leave={() => actionsCell.current?.querySelector('button')?.focus()}
          />
        ) : (
          <ViewName view={view} isReadOnly={!stored && list.servesOlderUi} />
        )}
      </Cell>
      {!isExtraSmall && <Facts view={view} />}
      <Cell elRef={actionsCell} flex="none" ml="auto" px={0}>
        <RowMenu name={name} entries={menu.entries} isBusy={menu.isBusy || drag.isWriting} />
        <Div
          testId="drag-handle"
          title={drag.canDrag ? t('t4933') : undefined}
          elRef={drag.handleRef}
          display="flex"
          p="10px"
          color={drag.canDrag ? undefined : palette.text.disabled}
          cursor={drag.canDrag ? 'grab' : 'not-allowed'}
        >
          <Icon glyph={ICON.REORDER} />
        </Div>
      </Cell>
      {drag.hovering && <NestDropHint {...{ name, level }} onReorder={reorder} />}
    </ListLine>
  )
}

function ViewName({ view: { id, name }, isReadOnly }: { view: ListedView; isReadOnly: boolean }) {
  const { t } = useTranslation()
  const mayEdit = useFeatureFlag('SCADAEdit')
  // Checked before the flag, so a read-only view explains itself in a tooltip whether or not the
  // user may edit. Without the flag the name is plain text.
  if (isReadOnly) {
    return (
      <Tooltip message={t('t3888')} placement="right">
        {name}
      </Tooltip>
    )
  }
  if (!mayEdit) return name
  // The id becomes part of a path, so it is encoded; a slash in it would otherwise split the path.
  return (
    <NameLink as={Link} to={routes.pages.graphicEditor.showEdit(encodeURIComponent(id))}>
      {name}
    </NameLink>
  )
}

function Facts({ view: { stored, source } }: { view: ListedView }) {
  const formats = useUnitPreferences()
  // A missing time, a time of 0 or a date format that is not known yet gives an empty cell. The
  // dash is kept for views without a stored record.
  const write = (time?: number) => (time && formats.dateFormat ? formatDateTime(formats, time) : '')
  return (
    <>
      <Cell width={COLUMN_WIDTHS.created}>{stored ? write(stored.createdAt) : '-'}</Cell>
      <Cell width={COLUMN_WIDTHS.updated}>{stored ? write(stored.updatedAt) : '-'}</Cell>
      <Cell width={COLUMN_WIDTHS.source}>{source}</Cell>
    </>
  )
}

interface NameFieldProps {
  name: string
  /** When the field loses the focus. After Escape it gives the empty text. */
  onEnd: (typed: string) => void
  /** Moves the focus on. */
  leave: () => void
}

/**
 * The keys do not call onEnd themselves. They move the focus away, and the blur that follows
 * reports the text, so Enter, Escape, Tab and a click elsewhere all end in the same handler.
 */
function NameField({ name, onEnd, leave }: NameFieldProps) {
  const { t } = useTranslation()
  // A ref and not state, because leave() moves the focus at once and the blur handler runs before
  // a new render could bring it a changed state.
  const isCancelled = useRef(false)

  function leaveByKey(event: KeyboardEvent) {
    // While an input method is composing, Enter and Escape belong to it and must not end the
    // renaming.
    if (!['Enter', 'Escape'].includes(event.key) || event.nativeEvent.isComposing) return
    // Or Enter would press the button that gets the focus.
    event.preventDefault()
    // Has to be set before leave(), which sets off the blur that reads it.
    isCancelled.current = event.key === 'Escape'
    leave()
  }

  return (
    <Div flex={1} minWidth={0}>
      <TextInput
        autoFocus
        size="small"
        aria-label={t('t76')}
        defaultValue={name}
        onFocus={({ target }) => target.select()}
        onKeyDown={leaveByKey}
        onBlur={({ target }) => onEnd(isCancelled.current ? '' : target.value)}
      />
    </Div>
  )
}
