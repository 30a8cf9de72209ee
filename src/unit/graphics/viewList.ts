// The editor's list: the unit's view files, then the tree of the storage.
import { toSearchText } from '@/lib/text'
import { ViewSource } from './constants'
import type { View } from './model/View'

export interface ListedView {
  id: string
  name: string
  source: ViewSource
  /** After a search, only those that match. */
  subViews: ListedView[]
  /** The storage's own record, with all of its sub-views. A unit view has none. */
  stored?: View
}

export function listViews(
  unitFiles: readonly { id: string; name: string }[],
  storedViews: readonly View[],
): ListedView[] {
  const source = ViewSource.SM_View
  const unitViews = unitFiles.map(({ id, name }) => ({ id, name, source, subViews: [] }))
  return [...unitViews, ...storedViews.map(listStoredView)]
}

function listStoredView(stored: View): ListedView {
  const { id, name, subViews } = stored
  return { id, name, source: ViewSource.Scada_View, subViews: subViews.map(listStoredView), stored }
}

/** The views whose name holds the text, with the way down to them. */
export function filterViewsByName(views: ListedView[], text: string): ListedView[] {
  const wanted = toSearchText(text)
  if (!wanted) return views
  return views.flatMap((view) => {
    const subViews = filterViewsByName(view.subViews, text)
    const matches = subViews.length > 0 || view.name.toLowerCase().includes(wanted)
    return matches ? { ...view, subViews } : []
  })
}

/** Of a unit view in the older record layout, which can be shown but not written. */
export function hasOldFormatName({ name }: { name: string }): boolean {
  return name.includes('_flp')
}

export function isOldUnitView(view: ListedView): boolean {
  return view.source === ViewSource.SM_View && hasOldFormatName(view)
}

/** Whether the view with the first sort index is the other one, or lies in it. */
export function liesWithin(sortIndex: string, outerIndex: string): boolean {
  return `${sortIndex}-`.startsWith(`${outerIndex}-`)
}
