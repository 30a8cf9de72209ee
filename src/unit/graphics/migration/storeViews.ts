import type { DisplayFlag } from '../model/Display'
import type { FlpView } from '../points/pointDrawings'
import { changeViews } from '../storage/changeViews'
import type { ViewStorage } from '../storage/ViewStorage'
import type { ExportedView } from './viewsFromZip'

export type MigrationFile = FlpView | ExportedView

interface StoreOptions {
  /** What every label of a plan is to show. An exported view has its own. */
  display: Record<DisplayFlag, boolean>
  /** Joins the name and the id of an exported view whose name the storage has already. */
  copyMark: string
}

/** Stores all the views with their rules, or none of them. */
export function storeMigratedViews(
  storage: ViewStorage,
  files: readonly MigrationFile[],
  { display, copyMark }: StoreOptions,
): Promise<void> {
  return changeViews(storage, () => {
    const takenNames = new Set(storage.getViews().map(({ name }) => name))
    for (const file of files) {
      if (isPlan(file)) addPlan(storage, file, display)
      else storage.importView(takenNames.has(file.name) ? markAsCopy(file, copyMark) : file)
    }
  })
}

export function isPlan(file: MigrationFile): file is FlpView {
  return !('name' in file)
}

function markAsCopy(record: ExportedView, mark: string): ExportedView {
  return { ...record, name: record.name + mark, id: record.id && record.id + mark }
}

function addPlan(
  storage: ViewStorage,
  { filename, drawIOXml, mappings }: FlpView,
  display: StoreOptions['display'],
) {
  const { rules } = storage.addView(filename, '', drawIOXml)
  for (const { cellId, paramId, styles } of mappings) {
    rules.addRule(`${cellId}_${paramId}`).import({
      dataSource: { sourceId: paramId },
      mappings: { mappings: [{ shapeIdentifier: cellId }] },
      display,
      styles,
    })
  }
}
