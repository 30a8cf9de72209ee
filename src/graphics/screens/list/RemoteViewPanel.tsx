import { useState } from 'react'
import { Div } from '@/design/foundation/styling/primitives'
import { useKeepSessionAlive } from '@/runtime/session/keepAlive'
import { filterViewsByName, type ListedView } from '@/unit/graphics/viewList'
import { RemoteViewCommandBar } from './RemoteViewCommandBar'
import { useReturnMissingFiles } from './useReturnMissingFiles'
import { useViewList } from './useViewList'
import { ViewListControlPanel } from './ViewListControlPanel'
import { ViewListRows } from './ViewListRows'

/** The unit views and the cloud views, with all that can be done to them. */
export function RemoteViewPanel() {
  const list = useViewList()
  useReturnMissingFiles(list)
  const keepSessionAlive = useKeepSessionAlive()
  const [search, setSearch] = useState<{ text: string; among?: ListedView[] }>({ text: '' })
  // A change brings the whole list back, so that a renamed or new view cannot vanish.
  const shown =
    search.among === list.views ? filterViewsByName(list.views, search.text) : list.views

  function searchFor(text: string) {
    setSearch({ text, among: list.views })
    keepSessionAlive()
  }

  return (
    <>
      <ViewListControlPanel list={list} />
      <Div testId="graphs-remote-control-panel">
        <RemoteViewCommandBar {...{ list, shown }} searchText={search.text} onSearch={searchFor} />
      </Div>
      <Div testId="graphs-remote-rows">
        <ViewListRows {...{ list, shown }} isSearching={search.text.trim() !== ''} />
      </Div>
    </>
  )
}
