import type { ComponentType } from 'react'
import { ConfigurationEditType } from '@/unit/menus/editTypes'
import { isPasswordItem, isUserPasswordItem, maskPassword } from '@/unit/menus/itemAccess'
import { ConfigurationCheckListEditor, ConfigurationPermissionsEditor } from '../editors/bitEditors'
import { ConfigurationAddressEditor } from '../editors/ConfigurationAddressEditor'
import { ConfigurationDateTimeEditor } from '../editors/ConfigurationDateTimeEditor'
import { ControllerSettingsBrowseButton } from '../editors/ControllerSettingsBrowseButton'
import { StagingPatternButton } from '../editors/staging/StagingPatternButton'
import { ConfigurationSubViewEditor } from '../editors/sub-view/ConfigurationSubViewEditor'
import { ConfigurationNumberEditor } from './ConfigurationNumberEditor'
import { ConfigurationSelectEditor } from './ConfigurationSelectEditor'
import { ConfigurationTextEditor, PlainAddressEditor } from './ConfigurationTextEditor'
import { ConfigurationTimeEditor } from './ConfigurationTimeEditor'
import { ConfigurationToggleEditor } from './ConfigurationToggleEditor'
import type { EditorProps } from './rowTypes'
import { ValueText } from './ValueBox'

interface EditorEntry {
  Editor: ComponentType<EditorProps>
  /**
   * When the editor stands in the row in place of the bare value: only for a user who may write it
   * (the default), in every editable row, or always. The latter two mind `isAuthorized` themselves.
   */
  shown?: 'authorized' | 'editable' | 'always'
}

const EDITORS: Partial<Record<ConfigurationEditType, EditorEntry>> = {
  [ConfigurationEditType.Select]: { Editor: ConfigurationSelectEditor },
  [ConfigurationEditType.Text]: { Editor: ConfigurationTextEditor },
  [ConfigurationEditType.Password]: { Editor: ConfigurationTextEditor },
  [ConfigurationEditType.Num]: { Editor: ConfigurationNumberEditor },
  [ConfigurationEditType.FloatNum]: { Editor: ConfigurationNumberEditor },
  [ConfigurationEditType.Time]: { Editor: ConfigurationTimeEditor },
  [ConfigurationEditType.Toggle]: { Editor: ConfigurationToggleEditor, shown: 'editable' },
  [ConfigurationEditType.Permissions]: {
    Editor: ConfigurationPermissionsEditor,
    shown: 'editable',
  },
  [ConfigurationEditType.CheckList]: { Editor: ConfigurationCheckListEditor, shown: 'editable' },
  [ConfigurationEditType.DateTime]: { Editor: ConfigurationDateTimeEditor },
  [ConfigurationEditType.Address]: { Editor: ConfigurationAddressEditor },
  [ConfigurationEditType.StagingPatternStep]: { Editor: StagingPatternButton },
  [ConfigurationEditType.ModalSubView]: { Editor: ConfigurationSubViewEditor, shown: 'always' },
  [ConfigurationEditType.Browse]: { Editor: ControllerSettingsBrowseButton, shown: 'always' },
}

const PLAIN_ADDRESS: EditorEntry = { Editor: PlainAddressEditor }

interface ItemEditorProps extends EditorProps {
  editType: ConfigurationEditType
  /** Whether the tab and the row can be edited at all, by whomever. */
  isEditable: boolean
}

/** The editor for a kind of row, or else the row's value. */
export function ConfigurationItemEditor({ editType, isEditable, ...props }: ItemEditorProps) {
  const { item, isAuthorized } = props
  const isPlainAddress = editType === ConfigurationEditType.Address && item.s_a !== '0'
  const { Editor, shown = 'authorized' } =
    (isPlainAddress ? PLAIN_ADDRESS : EDITORS[editType]) ?? {}
  const isShown = { authorized: isEditable && isAuthorized, editable: isEditable, always: true }
  if (Editor && isShown[shown]) return <Editor {...props} />

  // The token of a switch or a number may speak of passwords too.
  const isSecret =
    isUserPasswordItem(item) || (isPasswordItem(item) && editType === ConfigurationEditType.Text)
  return <ValueText value={isSecret ? maskPassword(item.value) : item.value} />
}
