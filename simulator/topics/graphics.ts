/*
 * Answers which view, floor plan and project files a unit holds, and generates a text listing of
 * its graphics area. Everything is read from the stored files at the time of the request, so
 * uploads and deletions show at once.
 */
import { XmlAction } from '@/unit/wire/vocabulary'
import type { Unit } from '../state'
import { reply, type Topic } from '../wire/command'
import { element, textElements } from '../wire/xml'
import { type Area, addGeneratedFile, filesIn } from './files'

const LISTING = 'List_Directory.log'

export const graphics: Topic = {
  [XmlAction.READ_VIZ_FILE]: (unit) => {
    // The index counts from 1 in sorted order, so adding or deleting a file can shift the others.
    const local = namesIn(unit, 'user', /\.(viz|vz2)$/).map((name, place) =>
      element('file', { vizindex: place + 1 }, name),
    )
    const plans = namesIn(unit, 'user_html', /\.flp$/i).map((name) => element('file', {}, name))
    return reply({}, [
      element('total_files', {}, local.length),
      element('files', {}, local),
      element('total_flp_files', {}, plans.length),
      element('flp_files', {}, plans),
    ])
  },

  [XmlAction.READ_DPJ_FILE]: (unit) =>
    reply(
      {},
      namesIn(unit, 'user', /\.dpj$/).map((dpj_file) =>
        element('dpj_files', {}, textElements({ dpj_file })),
      ),
    ),
}

addGeneratedFile('graphics', LISTING, (unit) => {
  // A download stores the listing in this same area, so from the second one on it would otherwise
  // list and count itself.
  const names = namesIn(unit, 'graphics', /./).filter((name) => name !== LISTING)
  return ['Directory of graphics', `${names.length} file(s)`, ...names, ''].join('\n')
})

function namesIn(unit: Unit, area: Area, pattern: RegExp) {
  const names = filesIn(unit, area).map(({ name }) => name)
  return names.filter((name) => pattern.test(name)).sort()
}
