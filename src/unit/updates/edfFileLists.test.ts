import { expect, test } from 'vitest'
import { olderSite } from '../../../simulator/sites/smallSites'
import { logInToSite } from '../../../testing/logInToSite'
import {
  combineEdfFileLists,
  combineHm60EdfFileLists,
  getDefaultEdfChoice,
  readUserDirectory,
} from './edfFileLists'

const file = (filename: string, date: string, size = '10') => ({ filename, date, size })
const entry = (name: string, date = new Date(2022, 1, 3, 14, 5)) => ({ name, date, size: 7 })

test('new files come first, then the installed dates as texts; only what differs is chosen', () => {
  const rows = combineEdfFileLists(
    [file('same', '01/05/24'), file('Own', '12/01/22'), file('changed', '06/30/23', '11')],
    [file('changed', '06/03/24', '12'), file('same', '01/05/24'), file('own', '06/03/24')],
  )

  expect(rows.map((row) => Object.values(row).join())).toEqual([
    'own,,,06/03/24,10',
    'Own,12/01/22,10,,',
    'changed,06/30/23,11,06/03/24,12',
    'same,01/05/24,10,01/05/24,10',
  ])
  expect(getDefaultEdfChoice(rows)).toEqual(['own', 'changed'])
})

test("a zip's date has the 12-hour clock, and of two entries of one name the first shows", () => {
  const zip = [entry('a.ed3'), entry('a.ed3', new Date(2020, 0, 1))]
  const onUnit = [{ filename: 'a.ed3', filetime: '02/14/21 09:30', filesize: '5' }]

  expect(combineHm60EdfFileLists(zip, onUnit, { software: 'G08.091' })).toEqual([
    {
      filename: 'a.ed3',
      dateInstalled: '02/14/21 09:30',
      sizeInstalled: '5',
      dateUpdate: '02/03/22 02:05',
      sizeUpdate: '7',
    },
  ])
})

test.each([
  ['G08.073', ['a.ed3', 'b.ed4'], ['a.ed3']],
  ['G08.074', ['a.ed3', 'b.ed4'], ['a.ed3', 'b.ed4']],
  ['G08.073', ['b.ed4'], ['b.ed4']],
])('%s is offered of %j only %j, and never its other files', (software, inZip, shown) => {
  const zip = inZip.map((name) => entry(name))
  const rows = combineHm60EdfFileLists(zip, [{ filename: 'store.jpg' }], { software })

  expect(rows.map(({ filename }) => filename)).toEqual(shown)
})

test.each([
  ['', []],
  ['<file filename="a.ed3"/>', ['a.ed3']],
  ['<file><filename x="1">a.ed3</filename></file><file filename="b.ed4"/>', ['a.ed3', 'b.ed4']],
])('the directory reply "%s" is the list %j', async (files, names) => {
  const { main, url, user } = await logInToSite(olderSite())
  main.trouble({ reply: `<resp error="0">${files}</resp>` })

  expect((await readUserDirectory(url, user)).map(({ filename }) => filename)).toEqual(names)
})
