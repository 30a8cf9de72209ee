/*
 * Decides what a row shows and which control edits it. From the item, the menu id and the path it
 * works out the edit type and some flags, and the functions for the label and the editor read
 * these. An action row becomes a single button; other rows get an indent, perhaps a note icon, the
 * label and the editor. An itemRenderer receives that content along with both functions, and may
 * return something else in its place.
 */
import { useLocation } from 'react-router'
import { Div, Label } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import {
  ConfigurationEditType,
  getConfigurationEditType,
  isFileListItem,
  isListItemEditable,
  isTextOnlyItem,
} from '@/unit/menus/editTypes'
import { toInteger } from '@/unit/menus/listItem'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { ConfigurationActionButton } from './ConfigurationActionButton'
import { ConfigurationItemEditor } from './ConfigurationItemEditor'
import { hasNote, NoteIcon } from './NoteIcon'
import { EditorArea, indentOf } from './rowLayout'
import type { EditorProps, ItemRenderer } from './rowTypes'

export interface RowContentProps extends EditorProps {
  menuId: string
  /** Whether the list allows editing. */
  isEditable: boolean
  isUpdating: boolean
  showTooltip?: boolean
  itemRenderer?: ItemRenderer
}

/** What stands in a row: a button, or the note icon, the label and the editor. */
export function RowContent(props: RowContentProps) {
  const { menuId, isEditable: isListEditable, isUpdating, showTooltip = true, ...rest } = props
  const { itemRenderer, ...editor } = rest
  const { item, htmlId } = editor
  const { typography } = useTheme()
  const { pathname } = useLocation()

  const isCopyReady = editor.isCopyControllerSelected && !editor.isCopyControllerLoading
  const editType = getConfigurationEditType(item, isCopyReady, menuId)
  const isEditable = isListEditable && isListItemEditable(item)
  const isFile = isFileListItem(item)
  // The path and the menu id are joined, so a match in either is enough, but the item must be a
  // file as well.
  const isRemovable = isFile && /internetfiles|devicefiles/.test(`${pathname} ${menuId}`)
  const isLabelOnly = isTextOnlyItem(item, menuId) || (isFile && item.li === '0')
  // A button in a list or row that cannot be edited is told that the user is not authorized.
  const button = { ...editor, isAuthorized: editor.isAuthorized && isEditable }

  // The label of a removable file names no control, or a click on the file's name would press its
  // remove button.
  const renderLabel = () => (
    <RowLabel
      htmlFor={isRemovable ? undefined : htmlId}
      // A click on a label presses its control, and a switch would write at once.
      onClick={(event) => editType === ConfigurationEditType.Toggle && event.preventDefault()}
      fontWeight={isLabelOnly && !toInteger(item.ind) ? typography.fontWeightBold : undefined}
    >
      {isFile ? `${item.name ?? ''}   ${item.value ?? ''}` : item.name?.replace('*', '')}
    </RowLabel>
  )

  // The options come last and so win over the row's own item and edit type. That is how
  // renderUserRow puts in a masked password. They do not affect the two checks before, which use
  // the original item.
  const renderEditor: Parameters<ItemRenderer>[2] = (options) => {
    if (isLabelOnly) return null
    if (isRemovable) return <ConfigurationActionButton {...button} isRemoveButton />
    return <ConfigurationItemEditor {...editor} {...{ editType, isEditable }} {...options} />
  }

  const isConsumption =
    menuId === ConfigurationMenuId.CONSUMPTION && editType === ConfigurationEditType.None
  // A removable file keeps its label even when its edit type is Action; its button then stands in
  // the editor area.
  const content =
    editType === ConfigurationEditType.Action && !isRemovable ? (
      <Div width={['80%', '80%', '60%']} mx="auto">
        <ConfigurationActionButton {...button} />
      </Div>
    ) : (
      <>
        <Div flex="none" width={indentOf(item)} />
        {showTooltip && hasNote(item) && <NoteIcon {...{ item, isUpdating }} />}
        {renderLabel()}
        {!isLabelOnly && (
          <EditorArea $isNarrow={isConsumption || isRemovable}>{renderEditor()}</EditorArea>
        )}
      </>
    )

  return itemRenderer ? itemRenderer(item, content, renderEditor, renderLabel) : content
}

const RowLabel = styled(Label)`
  flex: 0 1 auto;
  min-width: 0;
  margin-right: auto;
  padding-right: ${({ theme }) => theme.spacing.xlg + theme.spacing.xxs}px;
  white-space: pre-wrap;
  overflow-wrap: anywhere;
`
