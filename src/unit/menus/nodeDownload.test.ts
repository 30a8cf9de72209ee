/*
 * Follows a download through successive polls, and checks how the list header is put before later
 * pages.
 */
import { expect, test } from 'vitest'
import { mergeNetworkNodeHeaderRows, NEW_DOWNLOAD_WATCH, watchDownload } from './nodeDownload'

const rowsNamed = (...names: string[]) => names.map((name, li) => ({ name, li: String(li) }))
/**
 * Rows four and five carry the progress; names of blanks count as empty, so "half" has one line
 * missing.
 */
const REPLIES = {
  blank: rowsNamed('Download', 'Nodes', 'Polling', ' ', ''),
  half: rowsNamed('Download', 'Nodes', 'Polling', 'Node 3', '  '),
  named: rowsNamed('Download', 'Nodes', 'Polling', 'Node 3', '2 of 9'),
  short: rowsNamed('Download'),
}

// Two blank polls finish a download that never showed progress, and complete is final. The short
// reply lacks the progress rows, so it leaves the stage alone.
test.each([
  ['named named blank', 'inProgress inProgress complete'],
  ['blank named half', 'waiting inProgress complete'],
  ['blank blank named', 'waiting complete complete'],
  ['named short blank', 'inProgress inProgress complete'],
])('the polls "%s" make a download %s', (replies, stages) => {
  let watch = NEW_DOWNLOAD_WATCH
  const seen = replies.split(' ').map((reply) => {
    watch = watchDownload(watch, REPLIES[reply as keyof typeof REPLIES])
    return watch.stage
  })
  expect(seen.join(' ')).toBe(stages)
})

// Five header rows shift x from li 0 to 5; f is not part of the header.
test.each([
  ['a later page gets the header', 'x y', '1', 'a0 b1 c2 d3 e4 x5 y6'],
  ['a page that repeats the header stays', 'a b c d e x', '2', 'a0 b1 c2 d3 e4 x5'],
  ['the first page stays', 'x y', '0', 'x0 y1'],
])('%s', (_, names, page, merged) => {
  const rows = mergeNetworkNodeHeaderRows(
    rowsNamed(...'abcdef'),
    rowsNamed(...names.split(' ')),
    page,
  )
  expect(rows.map(({ name, li }) => `${name}${li}`).join(' ')).toBe(merged)
})
