/*
 * Reads the views that a simulated unit has stored, and drives the list of remote views and the
 * dialog for new ones. The stored side goes from a zip through JSON to `StoredView` trees, which
 * `outlineOf` turns into one line of text. On the page, `choose` opens a row's menu and clicks an
 * entry, and `remove` adds the confirmation. A drag spans several calls: `pickUp`, then `dragOver`
 * or `dragToPlaceOf`, and at last `letGo`, with the mouse button held down in between.
 */
import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { STORAGE_NAME } from '../../simulator/graphics/siteGraphics'
import type { RunningUnit } from '../../simulator/startSite'
import { readZip } from '../../testing/readZip'

export const GRAPHIC_LIST = '/graphic-editor'

export interface PickedFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/**
 * The fields of a view's JSON that are of use here. `JSON.parse` checks none of them, so a field
 * absent from the file is undefined in spite of its type.
 */
export interface StoredView {
  id: string
  name: string
  _xml: string
  rules: { display: object; styles: object }[]
  subViews: StoredView[]
}

/**
 * No zip gives an empty list, just as a zip without entries does. An entry that is not JSON makes
 * the parse throw.
 */
export function viewsInZip(zip: Buffer | undefined): StoredView[] {
  return Object.values(zip ? readZip(zip) : {}).map((entry) => JSON.parse(entry.toString()))
}

export function storedViewsOf(unit: RunningUnit) {
  return viewsInZip(unit.files.get(`user/${STORAGE_NAME}`))
}

/** As in "Sales floor, Plant room (Roof)". */
export function outlineOf(views: StoredView[]): string {
  // A view without sub-views gives its bare name, with no empty brackets. Deeper levels nest: A
  // over B over C gives "A (B (C))".
  return views
    .map(({ name, subViews }) => (subViews.length ? `${name} (${outlineOf(subViews)})` : name))
    .join(', ')
}

/** The upper list of the editor's page: unit views and cloud views. */
export function graphicList(page: Page) {
  const box = page.getByTestId('graphic-remote-view')
  const rows = box.getByTestId('view-row')
  const row = (name: string) => rows.filter({ has: page.getByText(name, { exact: true }) })
  const entry = (label: string) => box.getByTestId('row-menu').getByRole('button', { name: label })
  const openMenu = (name: string) =>
    box.getByRole('button', { name: `${en.t2218}: ${name}`, exact: true }).click()

  async function choose(name: string, label: string) {
    await openMenu(name)
    await entry(label).click()
  }

  /** Twice, since a browser tells of a drag over an element only at the move after it has come. */
  async function pointAt(target: Locator) {
    const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {}
    // One pixel beside the middle, then the middle itself: for a box at 100 that is 40 wide, x is
    // 121 and then 120.
    for (const shift of [1, 0]) await page.mouse.move(x + width / 2 + shift, y + height / 2)
  }

  return {
    ...{ box, rows, row, openMenu, choose },
    add: box.getByTestId('add-view-button'),
    search: box.getByTestId('search-input'),
    replace: box.getByTestId('replace-background-button'),
    migrate: box.getByTestId('migrate-graphics-button'),
    exportAll: box.getByTestId('export-all-graphics-button'),
    notice: page.getByTestId('graphicRemote-notification'),
    nameField: box.getByRole('textbox', { name: en.t76 }),
    link: (name: string) => box.getByRole('link', { name, exact: true }),
    spinnerOf: (name: string) => row(name).getByTestId('spinner-wrapper'),
    names: () => rows.locator('[role=cell]:first-child').allInnerTexts(),

    async disabledEntries(name: string) {
      await openMenu(name)
      const menu = box.getByTestId('row-menu')
      // `allInnerTexts` does not wait, so without this a menu still opening would give an empty
      // list.
      await menu.waitFor()
      const labels = await menu.getByRole('button', { disabled: true }).allInnerTexts()
      await page.keyboard.press('Escape')
      return labels
    },
    async remove(name: string) {
      await choose(name, en.t2215)
      await page.getByRole('dialog').getByRole('button', { name: en.t298 }).click()
    },
    async pickUp(name: string) {
      // Test id and title must belong to the same element, so a handle with another title is not
      // picked up.
      await row(name).getByTestId('drag-handle').and(page.getByTitle(en.t4933)).hover()
      await page.mouse.down()
      // A browser begins a drag only when the mouse moves with the button down.
      await pointAt(row(name))
    },
    dragOver: (name: string) => pointAt(row(name)),
    async dragToPlaceOf(name: string) {
      // Over the row first, then over the target inside it, whose place is measured only after the
      // first move.
      await pointAt(row(name))
      await pointAt(row(name).getByTestId('reorder-target'))
    },
    letGo: () => page.mouse.up(),
  }
}

export function newViewDialog(page: Page) {
  const box = page.getByTestId('new-view-modal')
  const button = (name: string) => box.getByRole('button', { name, exact: true })
  const name = box.getByRole('textbox', { name: en.t76 })
  const option = (label: string) => box.getByText(label, { exact: true })
  const pick = (file: PickedFile) => box.getByTestId('new-view-file').setInputFiles(file)
  const open = () => graphicList(page).add.click()

  return {
    ...{ box, name, option, pick, open },
    radio: (label: string) => box.getByRole('radio', { name: label }),
    message: box.getByTestId('new-view-message'),
    save: button(en.t266),
    cancel: button(en.t45),
    ok: button(en.t44),
    /** `kind` is the option's label. Only a cloud view takes a name. */
    async create(kind: string, view: { name?: string; file?: PickedFile }) {
      await open()
      await option(kind).click()
      if (view.name) await name.fill(view.name)
      if (view.file) await pick(view.file)
      // The call ends at this click and does not wait for the dialog to close.
      await button(en.t266).click()
    },
  }
}
