/*
 * Offers the archive picker for the migration, refuses an archive without '.flp' or '.json'
 * entries, and passes an accepted one on to be read.
 */
import type { OpenedZip } from '@/lib/readZip'
import { entriesEndingIn } from '@/unit/graphics/migration/viewsFromZip'
import { useGraphicMigration } from './GraphicMigrationProvider'
import { ZipPicker } from './ZipPicker'

export function ZipScreen() {
  const { setButtonProps, setImportFile } = useGraphicMigration()
  return <ZipPicker {...{ findRefusal, setButtonProps }} onImport={setImportFile} />
}

function findRefusal(zip: OpenedZip) {
  return entriesEndingIn(zip, '.flp', '.json').length > 0 ? undefined : 't3777'
}
