import { Div } from '@/design/foundation/styling/primitives'
import { ConfigurationEditType } from '@/unit/menus/editTypes'
import { isUserPasswordItem, maskPassword } from '@/unit/menus/itemAccess'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { EditorArea, indentOf } from './rowLayout'
import type { ItemRenderer } from './rowTypes'

/** The editor never gets the password, so a write does not carry the old one either. */
const renderUserRow: ItemRenderer = (item, defaultContent, renderEditor, renderLabel) => {
  if (!isUserPasswordItem(item)) return defaultContent
  const masked = { ...item, value: maskPassword(item.value) }
  return (
    <>
      <Div testId="unitConfiguration-systemUsers-label" flex="none" width={indentOf(item)} />
      {renderLabel()}
      <EditorArea>
        {renderEditor({ item: masked, editType: ConfigurationEditType.Password })}
      </EditorArea>
    </>
  )
}

/** Rows whose value is a line of a table: its cells, with blanks between them. */
const NODE_COUNT_TOKENS: readonly (string | undefined)[] = [
  '0|{Node_Type}',
  '0|{RO8_Board}',
  '0|{OI8_Board}',
  '0|{SI8_Board}',
  '0|{VO2_Board}',
  '0|{WQT}',
  '0|{Utility_Meter}',
  '0|{Light_Panel}',
  '0|{Generic}',
  '0|RZ-CM',
  '0|{Calculations}',
]

const renderNodeOverviewRow: ItemRenderer = (item, defaultContent) => {
  if (!NODE_COUNT_TOKENS.includes(item.token)) return defaultContent
  const cells = item.value?.split(' ').filter(Boolean) ?? []
  return (
    <Div testId="unitConfiguration-nodeOverview-label" display="flex" width="100%">
      {[item.name, ...cells].map((text, column) => (
        <Div
          key={column}
          flex="0 1 33.3%"
          minWidth={0}
          boxSizing="border-box"
          pl={column === 0 && indentOf(item)}
          wordWrap="break-word"
        >
          {text}
        </Div>
      ))}
    </Div>
  )
}

/** The rows of the configuration page that are not drawn as usual, by tab. */
export const itemByTabRenderers: Record<string, ItemRenderer> = {
  [ConfigurationMenuId.SYSTEM_USERS]: renderUserRow,
  [ConfigurationMenuId.NODE_OVERVIEW]: renderNodeOverviewRow,
}
