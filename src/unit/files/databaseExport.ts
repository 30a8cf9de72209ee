import { base64ToBytes } from '@/lib/base64'
import { isUnitGeneration } from '../site/generations'
import type { UnitRecord } from '../site/unitRecord'
import { type DatabaseRead, downloadDatabase, exportDatabase } from './database'

/** The unit's database as the bytes of its backup file, by the commands of its generation. */
export async function fetchDatabaseFile(read: DatabaseRead) {
  const isNewer = isUnitGeneration([read.unit], ['G09', 'G10'])
  return base64ToBytes(await (isNewer ? exportDatabase(read) : downloadDatabase(read)))
}

/** The date is that of UTC and the time the local one, as in the names of the backups that exist. */
export function getDatabaseExportFileName(
  { software, unit_name = '' }: Pick<UnitRecord, 'software' | 'unit_name'>,
  now = new Date(),
): string {
  if (software?.includes('G08')) return 'latest.q47'
  const date = now.toISOString().slice(0, 10).replaceAll('-', '')
  const time = now.toTimeString().slice(0, 8).replaceAll(':', '')
  return `${unit_name}_Database_${date}_${time}.dpk`
}
