// The descriptions of other makers' devices, which a unit keeps among the user's files.
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import { addToSupermarket } from '../sites/shares'
import {
  FILE_EXISTS,
  Refusal,
  reply,
  required,
  type Topic,
  withSystemAccess,
} from '../wire/command'
import { receivePiece, type Upload } from '../wire/transfer'
import { filesOf, writeFile } from './files'

/**
 * The tabs are written as escapes so that they stay visible, and the line breaks become CRLF at
 * the end, whatever the source itself uses.
 */
export const GAS_DETECTOR = `<EDF_FILE_VERSION> 10
<EDF_FILE_LAYOUT_TYPE> 3

<BASE_DESCRIPTION_START>

<BASICINFO_SECTION_START>
<MODEL> GD-2
<NAME> gasdet
<BOARD_TYPE> 86
<VERSION> 1
<INFO> Gas detector
<CATEGORY> 256
<SUBCATEGORY> 0
<SER> 0
<BASICINFO_SECTION_END>

<GROUPTEXT_SECTION_START>
1
01,\t0| Readings
<GROUPTEXT_SECTION_END>

FPN  U  X  L scaling  CID   VID m 2          def          min          max gp exp RW name
<PARAMETER_SECTION_START>
2,2,1
001,\t6,\t6,\t0,\t0,\t0,\t101,\tW,\tW,\t0,\t0,\t10000,\t0,\t1,\tR| Concentration| 0, \t0, \t4, \t6
002,\t0,\t0,\t0,\t0,\t0,\t102,\tW,\tW,\t0,\t0,\t65535,\t0,\t1,\tR| Status| 0, \t0, \t4, \t6
<PARAMETER_SECTION_END>

<ALARM_SECTION_START>
1
001,\t0,\t2,\t0,\t0,\t0|Gas leak
<ALARM_SECTION_END>

<BASE_DESCRIPTION_END>

<EDF_EOF> ------------
`.replaceAll('\n', '\r\n')

// Runs when the module is loaded and changes the site's first unit. The spread keeps the files it
// already has, and the user/ prefix is the folder that the existence check looks in.
addToSupermarket(({ units: [refrigeration] }) => {
  refrigeration.files = { ...refrigeration.files, 'user/gasdet.ed3': GAS_DETECTOR }
})

export const deviceFiles: Topic = {
  [XmlAction.G3P_FILE_EXIST]: (unit, command) => {
    const name = required(command, 'filename', XmlErrorCode.MISSING_FILENAME)
    // Existence is reported as a refusal, so a plain reply means that the name is free.
    if (filesOf(unit).has(`user/${name}`)) throw new Refusal(FILE_EXISTS, 'File exists')
    return reply()
  },

  [XmlAction.G3P_LOAD_FILE]: withSystemAccess((unit, command) => {
    const { id, filename, content } = receivePiece(unit, command, sizesFit)
    // Nothing is written before the last piece has completed the content; until then done is 0.
    if (content) writeFile(unit, 'user', filename, content)
    return reply({ file_id: id, done: content ? 1 : 0 })
  }),
}

function sizesFit({ pieces }: Upload, _wholeLength: number, byteLength: number) {
  // Here size is the number of pieces and offset the byte length of the whole, the same in each
  // piece. In an upload of three, each one must say size 3; a single deviating piece fails the
  // check.
  return pieces.every(({ size, offset }) => size === pieces.length && offset === byteLength)
}
