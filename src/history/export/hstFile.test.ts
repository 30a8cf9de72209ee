/*
 * Pins down the .hst format from both sides. headerOf builds a header from a small configuration;
 * the tests check its members, write it with DATA and read it back, and then spoil one part at a
 * time to see the reader refuse the file with a single message key. The last test compares the
 * pass phrase across the settings of the variants, since a file may move between them.
 */
import { readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { aesDecryptText, aesEncryptText } from '@/lib/cipher'
import { buildHstHeader } from '@/unit/history/hstHeader'
import { parseHistoryConfig } from '@/unit/history/pointConfig'
import { readHstFile, writeHstFile } from './hstFile'

// Answers every setting alike. hstFile reads its pass phrase once, when it loads, so the mock must
// be in place by then; Vitest lifts it above the imports.
vi.mock('@/runtime/settings/settings', () => ({ getSetting: () => 'ours' }))

const RANGE = { startDate: new Date(2026, 0, 31, 6, 7, 8), endDate: new Date(2026, 1, 2) }
/** Holds every byte, the separator's too. */
const DATA = Uint8Array.from({ length: 2 * 528 }, (_, place) => place)

function headerOf(name: string) {
  const { cfgs } = parseHistoryConfig({
    unit_addr: '0',
    unit_name: 'A&B',
    history_cfg: [
      { hist_index: '0', nodetype: '16', devicename: 'Fruit & Veg', name },
      { hist_index: '1', nodetype: '16', devicename: 'Fruit & Veg', name: 'Left out' },
      { hist_index: '7', nodetype: '2', point: '3', name: 'Room_2_temp' },
    ],
  })
  // Out of index order, and with one that the unit does not log: the header's map keeps this order
  // and drops the 9.
  const ids = ['7_Room_2_temp_HY', '9_Gone_HY', `0_${name}_HY`]
  return buildHstHeader(cfgs, ids, RANGE, { timeFormat: '1' }, String)
}

test('the header has the members that other installations read', () => {
  const { treeData, jsonMap, ...rest } = headerOf('Air')
  expect(rest).toEqual({
    startDateStruct: { year: 2026, month: 1, day: 31 },
    stopDateStruct: { year: 2026, month: 2, day: 2 },
    startDate: RANGE.startDate.getTime(),
    stopDate: RANGE.endDate.getTime(),
    startTime: { hour: 6, minute: 7, second: 8 },
    stopTime: { hour: 0, minute: 0, second: 0 },
    meridian: true,
    map: {},
  })
  expect(JSON.parse(jsonMap)).toMatchObject([
    ['73Room_2_temp', { histIdx: 7 }],
    ['Fruit & VegAir', { histIdx: 0 }],
  ])
  // The tree lists points that were not chosen too, unchecked. A leaf's id is its key in jsonMap,
  // with a bare "&", whereas unit and group have it escaped.
  const leaves = [
    { id: 'Fruit & VegAir', name: 'Air', point: true, isChecked: true, children: [] },
    { name: 'Left out', isChecked: false },
  ]
  expect(treeData).toMatchObject({
    id: 'Unit #0 A&amp;B',
    expanded: true,
    children: [{ id: 'Fruit &amp; Veg', point: false, children: leaves }, { id: 't141' }],
  })
})

// The degree sign fits in one byte, so that header is plain Base64. The Cyrillic and Chinese
// letters do not, and take the cipher.
test.each([
  ['Air °C', (text: string) => Buffer.from(text, 'base64').toString('latin1')],
  ['Воздух 冷', (text: string) => aesDecryptText(text, 'ours')],
])('a file with the point %s is read back', async (name, decode) => {
  const header = headerOf(name)
  const content = writeHstFile(header, DATA)
  const [headerText = ''] = (await content.text()).split('|')
  expect(decode(headerText)).toBe(JSON.stringify(header))

  // The extension counts in capitals too, and index 0 comes back before 7, though the header has
  // them the other way round.
  expect(await readHstFile(new File([content], 'STORE.HST'))).toMatchObject({
    historyConfigs: [{ name }, { name: 'Room_2_temp' }],
    dateRange: RANGE,
    rawData: DATA,
  })
})

const plain = (changes = {}) => btoa(JSON.stringify({ ...headerOf('Air'), ...changes }))
const withPoint = (cfg: unknown) => plain({ jsonMap: JSON.stringify([['key', cfg]]) })
const [[, POINT]] = JSON.parse(headerOf('Air').jsonMap)

// One byte less breaks the whole number of segments, and 1e20 lies beyond the 8.64e15 ms that a
// Date can hold.
test.each<[string, BlobPart[]]>([
  ['nothing', []],
  ['no separator', [plain()]],
  ['no data', [plain(), '|']],
  ['data cut short', [plain(), '|', DATA.slice(0, -1)]],
  ['a foreign header', ['<html>', '|', DATA]],
  ['other JSON', [btoa('null'), '|', DATA]],
  ['another pass phrase', [aesEncryptText(atob(plain()), 'theirs'), '|', DATA]],
  ['no list of points', [plain({ jsonMap: undefined }), '|', DATA]],
  ['no points', [plain({ jsonMap: '[]' }), '|', DATA]],
  ['a point whose name is no text', [withPoint({ ...POINT, name: {} }), '|', DATA]],
  ['a point without its rate', [withPoint({ ...POINT, actual_sample_rate: null }), '|', DATA]],
  ['no start', [plain({ startDate: null }), '|', DATA]],
  ['an end that is no date', [plain({ stopDate: 1e20 }), '|', DATA]],
])('a file with %s is refused', async (_, parts) => {
  await expect(readHstFile(new File(parts, 'a.hst'))).rejects.toThrow('t4462')
})

test.each([
  ['a.csv', 1, 't4460'],
  ['a.hst', 100 * 1024 ** 2 + 1, 't4461'],
])('%s of %d bytes is refused unread', async (name, size, key) => {
  // The object has no arrayBuffer, so an attempt to read it would end in t4462 instead. The limit
  // itself, 104,857,600 bytes, still passes the size check.
  await expect(readHstFile({ name, size } as File)).rejects.toThrow(key)
})

test('every variant opens the files of the others', () => {
  const phrases = ['public', 'deploy/desktop', 'deploy/embedded'].map(
    (folder) =>
      readFileSync(`${folder}/env.js`, 'utf8').match(/HST_HEADER_PASSPHRASE: '(\w{30})'/)?.[1],
  )
  // A folder whose phrase is missing or not 30 characters long yields undefined, which any(String)
  // rejects.
  expect([...new Set(phrases)]).toEqual([expect.any(String)])
})
