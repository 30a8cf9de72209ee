/*
 * Sets two storages on one file, as two browser windows have them, and lets each change it without
 * having read what the other wrote. Each test of the group runs once on a simulated unit and once
 * on a simulated blob store; both places offer the same three functions. `drawings` and `outline`
 * read the stored file itself, so neither window's memory can hide a lost change. What a window
 * saw is kept as a view's object or content, and is then held against what the other has stored.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { STORAGE_NAME } from '../../../../simulator/graphics/siteGraphics'
import { siteForTest } from '../../../../simulator/siteForTest'
import { oneUnitSite } from '../../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../../simulator/sites/supermarket'
import { macAddressOf } from '../../../../simulator/topics/units'
import { logInToSite } from '../../../../testing/logInToSite'
import { readZip } from '../../../../testing/readZip'
import { storeMigratedViews } from '../migration/storeViews'
import type { View, ViewRecord } from '../model/View'
import { beginMoves, changeView, changeViews, contentOf, storeView } from './changeViews'
import { openAzureStorage, openXmlStorage } from './openStorage'
import { replaceBackgroundImages } from './replaceBackgrounds'
import type { ViewStorage } from './ViewStorage'

const KEY = macAddressOf(0)
const LOOKS = { display: { assetName: true, unit: true, parameterName: true, address: true } }
const SVG = { image: 'data:image/svg+xml,TkVX', width: 300, height: 200 }

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

async function onUnit() {
  const login = await logInToSite(oneUnitSite())
  return {
    // The write takes effect and only its reply is lost: the file then holds the change although
    // the caller is told of a failure.
    loseAnswer: () => login.main.trouble('lost-answer', { action: 'load_file' }),
    open: () => openXmlStorage(KEY, login),
    file: () => login.main.files.get(`user/${STORAGE_NAME}`),
  }
}

async function inCloud() {
  const { blobStore } = await siteForTest(oneUnitSite())
  const { AZURE_ACCOUNT: ACCOUNT, AZURE_TOKEN: SAS_TOKEN } = blobStore.settings
  const config = { ACCOUNT, SAS_TOKEN, CONTAINER_NAME: 'scada-container' }
  return {
    loseAnswer: () => blobStore.trouble('lost-answer', { action: 'put' }),
    open: () => openAzureStorage(KEY, config),
    file: () => blobStore.blobs.get(STORAGE_NAME),
  }
}

/**
 * Looked up afresh at each use, because a renewal may put new objects in place of the old ones.
 * `expect.unreachable()` throws, so no caller has to deal with a missing view.
 */
const viewOf = (storage: ViewStorage, name: string) =>
  storage.getViews().find((view) => view.name === name) ?? expect.unreachable()
const idOf = (storage: ViewStorage, name: string) => viewOf(storage, name).id

test('a view with all that it holds is the same after another window has written it', async () => {
  const login = await logInToSite(stillSupermarket())
  const [first, second] = [await openXmlStorage(KEY, login), await openXmlStorage(KEY, login)]
  const contents = () => first.getViews().map(contentOf)
  // Taken as text, which later readings cannot alter.
  const before = contents()
  await changeViews(second, () => second.addView('Kiosk'))

  await first.renew()
  expect(contents()).toEqual([...before, contentOf(viewOf(second, 'Kiosk'))])
})

describe.each([
  ['on the unit', onUnit],
  ['in the cloud', inCloud],
])('two windows, with the views %s', (_, place) => {
  /** Both have opened the views "Hall", "Plant" and "Roof", each with the drawing "[1]". */
  async function openTwice() {
    const { open, file, loseAnswer } = await place()
    const first = await open()
    await changeViews(first, () => {
      for (const name of ['Hall', 'Plant', 'Roof']) first.addView(name, '', '[1]')
    })
    const stored = (): ViewRecord[] =>
      Object.values(readZip(file() ?? Buffer.of())).map((entry) => JSON.parse(entry.toString()))
    return {
      first,
      loseAnswer,
      second: await open(),
      drawings: () => stored().map(({ name, _xml }) => `${name}: ${_xml}`),
      outline: () =>
        stored().map(({ name, subViews = [] }) =>
          [name, ...subViews.map((sub) => sub.name)].join(),
        ),
    }
  }

  /** What an editor does that has opened the view just now. */
  function editorOf(storage: ViewStorage, name: string) {
    const view = viewOf(storage, name)
    const opened = { id: view.id, name, content: contentOf(view) }
    // The content defaults to what was opened, and an explicit `undefined` gives that default too.
    return (xml: string, content = opened.content) =>
      storeView(storage, { ...opened, content }, { xml, rules: [] })
  }

  test('a change takes nothing of the other along, whatever kind it is', async () => {
    const { first, second, outline } = await openTwice()
    await changeViews(first, () => first.addView('Kiosk'))
    await changeViews(second, () => second.renameView(idOf(second, 'Hall'), 'Sales'))
    expect(outline()).toEqual(['Sales', 'Plant', 'Roof', 'Kiosk'])

    const drag = beginMoves(first)
    // This window still knows the view as `Hall`, though the other has called it `Sales`. The
    // moves are kept by id, so `write` can repeat them on the views that it reads anew.
    drag.relocate('move', idOf(first, 'Roof'), idOf(first, 'Hall'))
    drag.relocate('nest', idOf(first, 'Roof'), idOf(first, 'Plant'))
    await drag.write()
    expect(outline()).toEqual(['Sales', 'Plant,Roof', 'Kiosk'])

    await storeMigratedViews(second, [{ name: 'Imported' }], { ...LOOKS, copyMark: '' })
    await changeViews(first, () => first.removeView(idOf(first, 'Kiosk')))
    expect(outline()).toEqual(['Sales', 'Plant,Roof', 'Imported'])
  })

  test("a saved drawing leaves the other's drawing and name as they are", async () => {
    const { first, second, drawings } = await openTwice()
    const savePlant = editorOf(second, 'Plant')
    expect(await editorOf(first, 'Hall')('[2]')).toEqual({ succeeded: true })
    await changeViews(first, () => first.renameView(idOf(first, 'Plant'), 'Cellar'))

    // `contentOf` leaves the name out, so the renaming is no rival, and `storeView` sets drawing,
    // rules and time on the stored view without touching its name.
    expect(await savePlant('[3]')).toEqual({ succeeded: true })
    expect(drawings()).toEqual(['Hall: [2]', 'Cellar: [3]', 'Roof: [1]'])

    // The key is the other window's object; only its id is used to find the view to change.
    await replaceBackgroundImages(first, new Map([[viewOf(second, 'Hall'), SVG]]))
    expect(drawings()[1]).toBe('Cellar: [3]')
  })

  test('a view that was drawn anew or deleted meanwhile is replaced only when asked', async () => {
    const { first, second, drawings } = await openTwice()
    const saveHall = editorOf(second, 'Hall')
    await editorOf(first, 'Hall')('[2]')
    // Whatever has read the storage since.
    await changeViews(second, () => second.removeView(idOf(second, 'Roof')))

    // The storage has read `[2]` by now, but the editor still names the content with `[1]`, and
    // that is what gets compared.
    const refused = await saveHall('[3]')
    expect(refused).toMatchObject({ succeeded: false, rival: { content: expect.any(String) } })
    expect(drawings()).toEqual(['Hall: [2]', 'Plant: [1]'])
    expect(await saveHall('[3]', refused.rival?.content)).toEqual({ succeeded: true })
    expect(drawings()).toEqual(['Hall: [3]', 'Plant: [1]'])

    await changeViews(first, () => first.removeView(idOf(first, 'Hall')))
    const savedHall = contentOf(second.getViewById(idOf(second, 'Hall')))
    // This window's copy still holds the `[3]` that it saved. A rival without content stands for a
    // deleted view, whereas no rival at all means that the failure had another cause.
    expect(await saveHall('[4]', savedHall)).toMatchObject({ rival: { content: undefined } })
    expect(drawings()).toEqual(['Plant: [1]'])
  })

  test('a change without an answer is taken back, and is no rival to the next one', async () => {
    const { first, drawings, loseAnswer } = await openTwice()
    const saveHall = editorOf(first, 'Hall')
    loseAnswer()
    expect(await saveHall('[2]')).toMatchObject({ succeeded: false, rival: undefined })
    expect(drawings()[0]).toBe('Hall: [2]')
    // The editor still names `[1]` while the file holds `[2]`, written by its own unanswered save;
    // that must not count as somebody else's change.
    expect(await saveHall('[3]')).toEqual({ succeeded: true })

    const addKiosk = () => changeViews(first, () => first.addView('Kiosk'))
    loseAnswer()
    await expect(addKiosk()).rejects.toThrow()
    await addKiosk()
    // One `Kiosk`, although it was added twice: the attempt without an answer was taken back.
    expect(drawings()).toEqual(['Hall: [3]', 'Plant: [1]', 'Roof: [1]', 'Kiosk: '])
  })

  test('a drag keeps its moves when the views are read anew meanwhile', async () => {
    const { first, second, outline } = await openTwice()
    const drag = beginMoves(second)
    drag.relocate('nest', idOf(second, 'Roof'), idOf(second, 'Plant'))
    await changeViews(first, () => first.addView('Kiosk'))
    await changeViews(second, () => second.renameView(idOf(second, 'Hall'), 'Sales'))

    // The renaming read the views anew and so dropped the unsaved nesting. `relocate` notices the
    // new list, repeats the nesting, and only then moves `Kiosk`, which this window has just come
    // to know.
    drag.relocate('move', idOf(second, 'Kiosk'), idOf(second, 'Sales'))
    await drag.write()
    expect(outline()).toEqual(['Kiosk', 'Sales', 'Plant,Roof'])
  })

  test('what was seen of a view must still be so when it is renamed or deleted', async () => {
    const { first, second, outline } = await openTwice()
    const rename = (storage: ViewStorage, shown: View, newName: string) =>
      changeView(storage, shown, ['name'], ({ id }) => storage.renameView(id, newName))
    const hall = viewOf(second, 'Hall')
    await rename(first, viewOf(first, 'Hall'), 'Sales')
    await changeViews(first, () => first.removeView(idOf(first, 'Roof')))

    // The view that was shown says `Hall`, the stored one `Sales`.
    await expect(rename(second, hall, 'Foyer')).rejects.toThrow('t5297')
    // The storage knows the new name by now, but the user does not.
    await expect(rename(second, hall, 'Foyer')).rejects.toThrow('t5297')
    expect(outline()).toEqual(['Sales', 'Plant'])
    // Now that it is seen.
    await rename(second, viewOf(second, 'Sales'), 'Foyer')
    expect(outline()).toEqual(['Foyer', 'Plant'])
  })
})
