import { expect, test, vi } from 'vitest'
import { saveFile } from '@/lib/saveFile'
import { readZip } from '../../../../testing/readZip'
import type { View } from '../model/View'
import { ChunkedZipViewConvertor } from './convertors'
import { ViewStorage } from './ViewStorage'
import { XmlConnector } from './XmlConnector'

vi.mock('@/lib/saveFile')

/** Each view's id is its name. */
async function storageOfFive() {
  const connector = new XmlConnector('key', { user: '', password: '', authtype: '' }, '')
  connector.fetch = async () => ({ succeeded: false, error: new Error(), isMissing: true })
  const storage = await ViewStorage.initStorage(connector, new ChunkedZipViewConvertor())
  const view = (id: string) => ({ id, name: id })
  storage.importView({ ...view('a'), subViews: [view('x'), view('y')] })
  storage.importView(view('b'))
  storage.importView(view('c'))
  return storage
}

function outline(views: View[]): string {
  return views.map((view) => `${view.sortIndex}:${view.name} ${outline(view.subViews)}`).join('')
}

const UNCHANGED = '0:a 0-0:x 0-1:y 1:b 2:c'

test.each([
  ['move', 'a', 'c', '0:b 1:c 2:a 2-0:x 2-1:y'],
  ['move', 'c', 'a', '0:c 1:a 1-0:x 1-1:y 2:b'],
  ['move', 'b', 'y', '0:a 0-0:x 0-1:b 0-2:y 1:c'],
  ['move', 'x', 'a', '0:x 1:a 1-0:y 2:b 3:c'],
  ['nest', 'a', 'c', '0:b 1:c 1-0:a 1-0-0:x 1-0-1:y'],
  ['nest', 'x', 'a', '0:a 0-0:y 0-1:x 1:b 2:c'],
  ['removeView', 'a', '', '0:b 1:c'],
  ['removeView', 'x', '', '0:a 0-0:y 1:b 2:c'],
  ['duplicateView', 'a', '', `${UNCHANGED} 3:Copy of a`],
  ['duplicateView', 'x', '', '0:a 0-0:x 0-1:y 0-2:Copy of x 1:b 2:c'],
  ['addView', 'n', '0-1', '0:a 0-0:x 0-1:y 0-1-0:n 1:b 2:c'],
  ['renameView', 'y', 'z', '0:a 0-0:x 0-1:z 1:b 2:c'],
  ['move', 'a', 'x', UNCHANGED],
  ['move', 'a', 'unknown', UNCHANGED],
  ['nest', 'a', 'a', UNCHANGED],
  ['nest', 'a', 'y', UNCHANGED],
  ['nest', 'unknown', 'a', UNCHANGED],
  ['removeView', 'unknown', '', UNCHANGED],
] as const)('%s(%s, %s) gives %s', async (operation, first, second, tree) => {
  const storage = await storageOfFive()
  storage[operation](first, second)

  expect(outline(storage.getViews()).trim()).toBe(tree)
})

test('a duplicate has the drawing, and rules of its own without styles', async () => {
  const storage = await storageOfFive()
  const source = storage.addView('Floor', '', '[]')
  const rule = source.rules.addRule('Dairy').setStyles('color', '#f00')
  rule.dataSource.setSourceId('misc_0')

  const copy = storage.duplicateView(source.id)

  expect(copy?.xml).toBe('[]')
  expect(copy?.rules.getRules()).toMatchObject([
    { name: 'Dairy', dataSource: { sourceId: 'misc_0' } },
  ])
  expect(copy?.rules.getRules()[0]?.getStyles()).toEqual({})
  expect(copy?.rules.getRuleById(rule.id)).toBeUndefined()
})

test('an imported view gives up a taken id and its former index', async () => {
  const storage = await storageOfFive()

  const view = storage.importView({
    id: 'x',
    sortIndex: '0',
    subViews: [{ id: 'b' }, { id: 'new' }],
  })

  const newId = expect.stringMatching(/^[0-9a-f-]{36}$/)
  expect(view).toMatchObject({
    id: newId,
    sortIndex: '3',
    subViews: [{ id: newId }, { id: 'new' }],
  })
  expect(outline(storage.removeView(view.id)).trim()).toBe(UNCHANGED)
})

test('an export is a zip, also from a storage that writes chunks', async () => {
  const storage = await storageOfFive()
  await storage.exportView(undefined, 'y')
  await storage.exportView(undefined, 'unknown')
  await storage.exportAllViews()

  const saved = vi
    .mocked(saveFile)
    .mock.calls.map(async ([zip, name]) => [
      name,
      ...Object.keys(readZip(Buffer.from(await zip.arrayBuffer()))),
    ])
  expect(await Promise.all(saved)).toEqual([
    ['y.zip', 'y/view.json'],
    ['scada-views.zip', 'a/view.json', 'b/view.json', 'c/view.json'],
  ])
})
