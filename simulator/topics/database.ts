import { XmlAction } from '@/unit/wire/vocabulary'
import { perUnit } from '../state'
import { reply, type Topic, withSystemAccess } from '../wire/command'
import { pieceReply, receivePiece } from '../wire/transfer'
import { writeFile } from './files'

export const database: Topic = {
  [XmlAction.GET_DATABASE]: withSystemAccess((unit, command) =>
    pieceReply(unit, command, databaseOf(unit).content, 'db'),
  ),

  [XmlAction.LOAD_DATABASE]: withSystemAccess((unit, command) => {
    const { id, content } = receivePiece(unit, command, ({ pieces }, wholeLength) =>
      pieces.every(({ size }) => size === wholeLength),
    )
    if (!content) return reply({ file_id: id })
    if (content.length === 0) {
      return reply({ file_id: id, operation: 'Failure', error_msg: 'The database is empty' })
    }
    databaseOf(unit).content = content
    return reply({ file_id: id, operation: 'Success' })
  }),

  export_database: withSystemAccess((unit) => {
    writeFile(unit, 'db_ramdisk', 'smDatabase.dpk', databaseOf(unit).content)
    return reply({ return_code: 0 })
  }),
}

/** Clients never look inside a database, so the unit's list of devices will do for one. */
export const databaseOf = perUnit<{ content: Buffer }>(({ record, devices }) => ({
  content: Buffer.from(
    record.database ??
      JSON.stringify(devices.map(({ record: { name }, fields }) => ({ name, ...fields }))),
  ),
}))
