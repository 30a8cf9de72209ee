/*
 * Tests the store of device descriptions against a stubbed `fetch` that serves a small folder from
 * memory and notes each name asked for. The notes show what was read from the folder and what came
 * from the store's map.
 */
import { strToU8, zipSync } from 'fflate'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EdfFileStore } from './EdfFileStore'

vi.mock('@/runtime/settings/settings', () => ({
  staticFileUrl: (path: string) => `http://pages.test/ui/${path}`,
}))

const FOLDER: Record<string, BodyInit> = {
  'fan.ed3': 'Fan at 20 °C',
  'pump.ed4': zipSync({ 'edffile.ed3': strToU8('Pump at 20 °C') }),
  'pump.rev.ed3': 'Of an unknown form',
  'other.ed4': zipSync({ 'readme.txt': strToU8('No description') }),
  'broken.ed4': 'No archive',
}
let fetched: string[]

beforeEach(() => {
  fetched = []
  // The store is one object for the whole module, so texts kept by one test would otherwise reach
  // the next.
  EdfFileStore.edfFilesMap.clear()
  vi.stubGlobal('fetch', async (url: string) => {
    const name = url.replace('http://pages.test/ui/files/edf/', '')
    fetched.push(name)
    return name === 'index.json' ? Response.json(Object.keys(FOLDER)) : new Response(FOLDER[name])
  })
})
afterEach(() => vi.unstubAllGlobals())

// The reader is chosen by the part after the first dot. For `pump.rev.ed3` that is `rev`, which
// has no reader, so an empty text is kept and counts as loaded.
test.each([
  ['fan.ed3', 'Fan at 20 °C'],
  ['pump.ed4', 'Pump at 20 °C'],
  ['pump.rev.ed3', ''],
])('%s is read once', async (name, text) => {
  expect(await EdfFileStore.getEdfFile(name)).toBe(text)
  fetched = []
  expect(await EdfFileStore.getEdfFile(name)).toBe(text)
  expect(fetched).toEqual([])
})

test.each(['other.ed4', 'broken.ed4'])('%s is invalid, and is not kept', async (name) => {
  await expect(EdfFileStore.getEdfFile(name)).rejects.toThrow(
    `EDF file ${name} is invalid see output `,
  )
  expect(EdfFileStore.edfFilesMap.size).toBe(0)
})

test('a name that the folder does not list is not fetched', async () => {
  for (const load of [EdfFileStore.loadEdfFile, EdfFileStore.loadEd4File]) {
    await expect(load('../env.js')).rejects.toThrow('EDF file ../env.js does not exists')
  }
  expect(fetched).toEqual(['index.json', 'index.json'])
})
