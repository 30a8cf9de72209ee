/*
 * Serves a unit's database as a download, an export and a target for loading. The content is an
 * opaque buffer held per unit, replaced as a whole by load, whether it arrives in pieces or
 * through the staged upload. The staged way runs as check, unpack and load, each a command of its
 * own that works on what the one before left under the same upload name.
 */
import { SwUpgradeCmd, XmlAction } from '@/unit/wire/vocabulary'
import { perUnit, type Unit } from '../state'
import { buildPackage, readPackage } from '../updates/packages'
import { check, discard, step, unpack, unpacked, uploaded } from '../updates/stages'
import { reply, type Topic, withSystemAccess } from '../wire/command'
import { pieceReply, receivePiece } from '../wire/transfer'
import { writeFile } from './files'
import { isOlderUnit } from './units'

const UPLOAD_NAME = 'smDatabase.7z'

export const database: Topic = {
  [XmlAction.GET_DATABASE]: (unit, command) =>
    pieceReply(unit, command, databaseOf(unit).content, 'db'),

  [XmlAction.LOAD_DATABASE]: withSystemAccess((unit, command) => {
    // Here each piece must state the length of the whole as its size; device files use another
    // rule.
    const { id, content } = receivePiece(unit, command, ({ pieces }, wholeLength) =>
      pieces.every(({ size }) => size === wholeLength),
    )
    // Content is there once the upload is complete; until then the reply just returns the file id
    // for the next piece.
    if (!content) return reply({ file_id: id })
    if (!load(unit, content)) {
      return reply({ file_id: id, operation: 'Failure', error_msg: 'The database is empty' })
    }
    return reply({ file_id: id, operation: 'Success' })
  }),

  export_database: (unit) => {
    const { content, exported } = databaseOf(unit)
    // Remembers the buffer itself, so an export is still recognised after another database has
    // been loaded.
    exported.add(content)
    writeFile(unit, 'db_ramdisk', 'smDatabase.dpk', content)
    return reply({ return_code: 0 })
  },

  [SwUpgradeCmd.DB_SECURITY_CHECK]: step((unit) =>
    check(unit, UPLOAD_NAME, (content) => isExportedDatabase(unit, content)),
  ),

  [SwUpgradeCmd.UNZIP_DATABASE]: step((unit) => unpack(unit, UPLOAD_NAME)),

  [SwUpgradeCmd.LOAD_VERIFIED_DATABASE]: step((unit) => {
    // The upload is discarded after a successful load; a failed one leaves it where it was.
    if (!load(unit, unpacked(unit, UPLOAD_NAME))) return false
    discard(unit, UPLOAD_NAME)
    return true
  }),

  [SwUpgradeCmd.DB_Q47_LOAD]: step((unit) => load(unit, uploaded(unit, 'smDatabase.q47'))),
}

/** Clients never look inside a database, so a package that bears the unit's name will do for one. */
export const databaseOf = perUnit((unit) => {
  const { database, name } = unit.record
  const kind = isOlderUnit(unit) ? 'q47' : 'dpk'
  const content: Buffer = Buffer.from(database ?? buildPackage({ kind, version: name }).buffer)
  return { content, exported: new Set<Buffer>() }
})

function load(unit: Unit, content?: Buffer) {
  // Missing and zero-length content are both refused, and the present database stays.
  if (!content?.length) return false
  databaseOf(unit).content = content
  return true
}

/** An export is byte for byte what was loaded, which need not be a package. */
function isExportedDatabase({ site }: Unit, content: Buffer) {
  // An export from another unit of the same site is accepted too. The comparison is by bytes,
  // because an upload is a different buffer object.
  return (
    readPackage(content)?.kind === 'dpk' ||
    site.units.some((unit) => [...databaseOf(unit).exported].some((each) => each.equals(content)))
  )
}
