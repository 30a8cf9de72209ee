/*
 * Checks that changes, saves and rereads of the views do not spoil each other when a write fails
 * or two operations overlap, and that stored views open again and take new backgrounds. These
 * tests run a real `ViewStorage` on a connector that holds its file in memory, and they judge
 * mostly by what was written, not by the tree in memory. The tests at the end call plain functions
 * for file names, sort indices and zip entries.
 */
import { deflateSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import { deferred } from '../../../../testing/deferred'
import { storeMigratedViews } from '../migration/storeViews'
import { createBackgroundNode, parseNodeList } from '../model/graphNode'
import { View } from '../model/View'
import { liesWithin } from '../viewList'
import { changeViews, contentOf, rereadViews, storeView } from './changeViews'
import type { StorageConnector } from './connector'
import { entryNameOf, type ZipBytes, ZipViewConvertor } from './convertors'
import { findViewOfFile, replaceBackgroundImages } from './replaceBackgrounds'
import { ViewStorage } from './ViewStorage'

const SVG = { image: 'data:image/svg+xml,TkVX', width: 300, height: 200 }

/**
 * Gives a storage that has already written its views once. Each view has its name as its id, so
 * the tests can address it by name.
 */
async function storageOf(drawings: Record<string, string>) {
  // Changes only when the default `put` runs. An answer that a test sets for one call bypasses it,
  // so the former file stays, as after a refused write.
  let blobBody: ZipBytes | undefined
  const put = vi.fn(async (zip: ZipBytes): Promise<object> => {
    blobBody = zip
    return { succeeded: true }
  })
  // Reports a missing file until the first write, which lets the storage open empty.
  function fetch() {
    return blobBody ? { succeeded: true, blobBody } : { succeeded: false, isMissing: true }
  }
  const connector = { connect() {}, fetch, put }
  const convertor = new ZipViewConvertor()
  const storage = await ViewStorage.initStorage(
    connector as unknown as StorageConnector<ZipBytes>,
    convertor,
  )
  for (const [name, xml] of Object.entries(drawings)) storage.importView({ id: name, name, xml })
  await storage.update()
  // Forgets the first write but keeps the implementation. Otherwise a test that waits for a call
  // of `put` would go on at once.
  put.mockClear()
  return { storage, put, written: () => convertor.parse(blobBody as ZipBytes) }
}

test('a change that is taken back does not take the next one along', async () => {
  const { storage, put, written } = await storageOf({ Hall: '', Roof: '' })
  // Holds for one call only. The second change meets the default `put` again and is stored.
  put.mockResolvedValueOnce({ succeeded: false, error: new Error('Full') })

  // Both changes start before either has ended. `allSettled` waits for the second although the
  // first rejects.
  const outcomes = await Promise.allSettled([
    changeViews(storage, () => storage.nest('Hall', 'Roof').renameView('Hall', 'Refused')),
    changeViews(storage, () => storage.renameView('Roof', 'Top')),
  ])
  expect(outcomes.map(({ status }) => status)).toEqual(['rejected', 'fulfilled'])
  // Hall is back at the top level under its old name, and Roof, now Top, has no sub-view. Had the
  // refused change survived in memory, the second write would have stored it.
  expect(await written()).toMatchObject([
    { name: 'Hall', sortIndex: '0' },
    { name: 'Top', sortIndex: '1', subViews: [] },
  ])
})

test('nor does it take along an import that was begun meanwhile', async () => {
  const { storage, put, written } = await storageOf({ Hall: '' })
  // Holds the write open until the test resolves it, so that the import can begin in between.
  const refusal = deferred<object>()
  put.mockReturnValueOnce(refusal.promise)
  const renaming = changeViews(storage, () => storage.renameView('Hall', 'Refused'))
  // The renaming must have reached its write before the import starts, or the two would not
  // overlap in the intended order.
  await expect.poll(() => put).toHaveBeenCalled()

  const display = { assetName: true, unit: true, parameterName: true, address: true }
  const importing = storeMigratedViews(storage, [{ name: 'Roof' }], { display, copyMark: '' })
  refusal.resolve({ succeeded: false, error: new Error('Full') })
  await Promise.all([expect(renaming).rejects.toThrow(), importing])
  expect(await written()).toMatchObject([{ name: 'Hall' }, { name: 'Roof' }])
})

test('a view that is saved while the storage is read again keeps its edits', async () => {
  const { storage, written } = await storageOf({ Hall: '' })
  const view = storage.addView('Cold room', '0', '[1]')
  await storage.update()

  // Not awaited, so that the save below begins while the reading is still under way.
  const rereading = rereadViews(storage)
  const opened = { id: view.id, name: view.name, content: contentOf(view) }
  const saving = storeView(storage, opened, { xml: '[2]', rules: [] })
  // Asks only that one of the two outcomes is a success, whichever it is.
  expect(await Promise.all([saving, rereading])).toContainEqual({ succeeded: true })
  expect(await written()).toMatchObject([{ subViews: [{ _xml: '[2]' }] }])
})

test('whatever was written opens again, with every view', async () => {
  // Can be inflated without error, but what comes out is no drawing.
  const noDrawing = Buffer.from(deflateSync(Buffer.from('no%20drawing!'))).toString('base64')
  const { storage, written } = await storageOf({ Hall: noDrawing, Roof: '' })
  // As in a file of earlier software, which let an import repeat an id.
  storage.addView('Twin', '1').id = 'Hall'
  await storage.update()

  // Replaces the tree by the stored one, so the move below works on views that were read from the
  // file.
  await storage.connect()
  // Twin is found by its index, since reading may have given it a new id in place of the repeated
  // one. As the first sub-view of Roof it has 1-0. It takes Roof's position 1 and pushes Roof to
  // 2, hence the order Hall, Twin, Roof.
  await changeViews(storage, () =>
    storage.move(storage.getViewBySortIndex('1-0')?.id ?? '', 'Roof'),
  )
  expect((await written()).map(({ name }) => name)).toEqual(['Hall', 'Twin', 'Roof'])
})

test('each form of drawing takes an SVG background, and one that cannot stops no other', async () => {
  const old = createBackgroundNode('data:image/png,T0xE', 10, 10)
  const label = { id: 'label', data: { label: 'Dairy 1' } }
  // A graph model with a single cell. Whether that cell is an image depends on the style alone,
  // which is why `bare` has no background to replace.
  const model = (style: string) =>
    `<mxGraphModel><root><mxCell id="2" style="${style}"><mxGeometry width="10" as="geometry"/></mxCell></root></mxGraphModel>`
  const { storage, written } = await storageOf({
    bare: model('rounded=1'),
    empty: '',
    labels: JSON.stringify([label]),
    twice: JSON.stringify([old, { ...old, id: 'second' }]),
    model: model('shape=image;image=data:image/png,T0xE'),
  })

  const backgrounds = new Map(storage.getViews().map((view) => [view, SVG]))
  // Failures are collected, not thrown, so the other four views can still be checked in the
  // written file.
  const { failed } = await replaceBackgroundImages(storage, backgrounds)
  expect(failed).toMatchObject([{ view: { name: 'bare' }, error: { message: 't3208' } }])

  const [, empty, labels, twice, graphModel] = (await written()).map(({ _xml = '' }) => _xml)
  const data = { base64Image: expect.stringContaining(`;image=${SVG.image}`), width: '300' }
  const background = { width: 300, height: 200, data }
  // The empty drawing becomes a list with just the background, and the labels keep their place
  // before it. Where two backgrounds exist, the first takes the new image under its old id, and
  // the second keeps its data.
  expect([empty, labels, twice].map((drawing = '') => parseNodeList(drawing))).toMatchObject([
    [background],
    [label, background],
    [{ ...background, id: old.id }, { data: old.data }],
  ])
  // In a graph model only the image in the style changes: the width stays 10 and does not become
  // 300.
  expect(graphModel).toMatch(/svg\+xml,TkVX">\s+<mxGeometry width="10"/)
})

// An exact name wins over a longer one: Markt 7 is found although Markt 7.2 stands before it in
// the list. A name that matches only the end of a view's name, as OG does with 1. OG, finds
// nothing.
test.each([
  ['Hall.svg', 'Hall.old'],
  ['1. OG.svg', '1. OG'],
  ['Markt 7.svg', 'Markt 7'],
  // Two characters stand for the "ä" in a file name of a Mac.
  ['Verkaufsfla\u0308che.svg', 'Verkaufsfl\u00e4che'],
  ['OG.svg', undefined],
])('the file %s is for the view %s', (fileName, name) => {
  const names = ['Hall.old', '1. EG', '1. OG', 'Markt 7.2', 'Markt 7', 'Verkaufsfl\u00e4che']
  const views = names.map((name) => new View(name))
  expect(findViewOfFile(views, fileName, [fileName])?.name).toBe(name)
})

test('a view takes the file of its very name, and no other that is chosen with it', () => {
  const views = [new View('Markt 7.2')]
  const chosen = ['Markt 7.2.svg', 'Markt 7.svg']
  // The third argument holds all chosen files. Markt 7.svg gets no view here, since the only one
  // has its own file among them.
  expect(chosen.map((name) => findViewOfFile(views, name, chosen))).toEqual([views[0], undefined])
})

test('the tenth view does not lie within the first', () => {
  // A view counts as lying within itself. The index 10 starts with the same character as 1 but
  // lacks the separator after it, and 0-1 belongs to the first view.
  const within = ['1', '1-0', '10', '0-1'].map((index) => liesWithin(index, '1'))
  expect(within).toEqual([true, true, false, false])
})

test("an imported view's id cannot lead out of its zip", () => {
  // Slashes, backslashes and colons are escaped, and of two dots the first. The percent sign is
  // escaped too, so the id %2f cannot be confused with an escaped slash. Dots and hyphens within
  // an ordinary id stay.
  expect(['..', '../../x', '%2f', 'C:\\x', 'sitefp1.flp-2'].map(entryNameOf)).toEqual([
    '%2e./view.json',
    '..%2f..%2fx/view.json',
    '%252f/view.json',
    'C%3a%5cx/view.json',
    'sitefp1.flp-2/view.json',
  ])
})
