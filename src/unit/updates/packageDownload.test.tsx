import { afterEach, expect, test, vi } from 'vitest'
import { downloadPackage, fetchLatestEdfPackage, fetchLatestPackage } from './packageDownload'
import { UpdateType } from './updateTypes'

const FOLDER = 'https://files.example.com/edf/'
const PACKAGE = { fileName: 'a.spk', version: '1', url: `${FOLDER}a.spk` }

function serve(body: BodyInit, init?: ResponseInit) {
  vi.stubGlobal('fetch', async () => new Response(body, init))
}

afterEach(() => vi.unstubAllGlobals())

const listing = (...lines: [date: string, name: string][]) =>
  `<pre><a>[To Parent Directory]</a><br>${lines
    .map(([date, name]) => ` ${date}   812345 <a>${name}</a><br>`)
    .join('\n')}\n</pre>`

test('the newest EDF package is found by its date, not by its place or its text', async () => {
  serve(
    listing(
      ['9/30/2022  1:00 PM', 'RZ_ED3_files_2022_09_30.zip'],
      ['unknown', 'RZ_ED3_files_2030_01_01.zip'],
      ['10/2/2023  9:05 AM', 'RZ_ED4_files_2023_10_2.zip'],
      ['5/12/2023 11:05 AM', 'RZ_ED3_files_2023_05_12.zip'],
    ),
  )
  expect(await fetchLatestEdfPackage(FOLDER)).toEqual({
    fileName: 'RZ_ED4_files_2023_10_2.zip',
    version: '20231002',
    url: `${FOLDER}RZ_ED4_files_2023_10_2.zip`,
  })
})

test.for([
  ['no list', '<p>Under maintenance</p>'],
  ['no date', listing(['unknown', 'RZ_ED3_files_2023_05_12.zip'])],
  ['no EDF package', listing(['5/12/2023  9:05 AM', 'manual.pdf'])],
] as const)('a listing with %s fails', async ([, page]) => {
  serve(page)
  await expect(fetchLatestEdfPackage(FOLDER)).rejects.toThrow('names no package')
})

test("a package's name loses its line break, and cannot lead out of the folder", async () => {
  serve('../HM60A-4.2.1.spk\r\n')
  const { url } = await fetchLatestPackage(`${FOLDER}latest`, `${FOLDER}sw`, UpdateType.SPK)
  expect(url).toBe(`${FOLDER}sw/..%2FHM60A-4.2.1.spk`)
})

test('a compressed download is measured by its unpacked size', async () => {
  const bytes = Uint8Array.of(0, 200, 255, 7)
  const parts = new ReadableStream({
    start(stream) {
      for (const part of [bytes.slice(0, 1), bytes.slice(1)]) stream.enqueue(part)
      stream.close()
    },
  })
  const headers = { 'content-encoding': 'gzip', 'content-length': '2', 'x-file-size': '4' }
  serve(parts, { headers })
  const onProgress = vi.fn()

  const file = await downloadPackage(PACKAGE, { onProgress })
  expect(onProgress.mock.calls).toEqual([[25], [100]])
  expect([file.name, new Uint8Array(await file.arrayBuffer())]).toEqual(['a.spk', bytes])
})

test.for<[string, ResponseInit]>([
  ['404 Not Found', { status: 404, statusText: 'Not Found', headers: { 'content-length': '4' } }],
  ['Response size header unavailable', {}],
  [
    'Response size header unavailable',
    { headers: { 'content-encoding': 'gzip', 'content-length': '4' } },
  ],
  ['Only 4 of 9 bytes', { headers: { 'content-encoding': 'gzip', 'x-file-size': '9' } }],
])('a download fails with "%s"', async ([message, init]) => {
  serve('half', init)
  await expect(downloadPackage(PACKAGE)).rejects.toThrow(message)
})
