import type { ReactNode } from 'react'
import type { ConfigurationEditType } from '@/unit/menus/editTypes'
import type { ItemChange, ReadList } from '@/unit/menus/itemChanges'
import type { ConfigurationItem } from '@/unit/menus/listItem'

/** Writes a row of `list`. A failure has been shown to the user by the time it arrives. */
export type SaveListItem = (
  item: ConfigurationItem,
  change: ItemChange,
  list: ReadList,
) => Promise<unknown>

/** Reads the rows of `list` anew, also while its poll rests. */
export type ReadListItems = (list: ReadList) => Promise<readonly ConfigurationItem[]>

/** Replaces the content of the rows of a tab. */
export type ItemRenderer = (
  item: ConfigurationItem,
  defaultContent: ReactNode,
  renderEditor: (options?: {
    item?: ConfigurationItem
    editType?: ConfigurationEditType
  }) => ReactNode,
  renderLabel: () => ReactNode,
) => ReactNode

/** What a wizard tells its rows. */
export interface WizardInputs {
  isWizards?: boolean
  isCopyWizard?: boolean
  isCopyLoading?: boolean
  isCopyControllerSelected?: boolean
  isCopyControllerLoading?: boolean
  handleBrowse?: (file: File | undefined, item: ConfigurationItem) => void
}

/** What every editor gets. It is mounted anew when its row comes to stand for something else. */
export interface EditorProps extends WizardInputs {
  item: ConfigurationItem
  /** The id of the control, to which the row's label points. */
  htmlId: string
  /** Whether the user may write the row. */
  isAuthorized: boolean
  isSearchable?: boolean
  /** The row's page as last read. Its unit, menu and device never change under an editor. */
  getList: () => ReadList
  /** Writes any row of that page. A failure has been shown to the user by the time it arrives. */
  onSave: (item: ConfigurationItem, change: ItemChange) => Promise<unknown>
  /** Gives the rows of that page as the unit holds them now: see `useRereadRow`. */
  readAgain: () => Promise<readonly ConfigurationItem[]>
  /** Has the list read again. */
  onReset: () => void
}
